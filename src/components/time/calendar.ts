import { formatDate } from '@/libs/core/dates'

/** Weekdays from Monday to Sunday, for a single week. */
export const WEEKDAYS = [...'一二三四五六日']

/** Column headings of a month. Its weeks begin on Sunday. */
export const COLUMNS = [...'日一二三四五六']

/** Returns the weekday of a date such as 20200501. 0 is Sunday. */
export const weekdayOf = (symd: string | number) => new Date(`${formatDate(symd)}T00:00`).getDay()

/** Value of `isreserve` for a booked day. */
export const TAKEN = 2

export interface CalendarDay {
  /** Date such as 20200501. */
  symd: string | number
  istoday?: number
  /** 1: someone has applied for the day. `TAKEN`: the day is booked. */
  isreserve?: number
}

export interface CalendarMonth {
  title: string
  /** Weekday of the first day. 0 is Sunday. */
  week: number
  list: CalendarDay[]
}
