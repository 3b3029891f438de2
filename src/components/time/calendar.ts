import { formatDate } from '@/libs/core/dates'

/** The days of a single week. */
export const WEEKDAYS = [...'一二三四五六日']

/** The columns of a month: its weeks begin with Sunday. */
export const COLUMNS = [...'日一二三四五六']

/** The weekday of a day, as 20200501; 0 is Sunday. */
export const weekdayOf = (symd: string | number) => new Date(`${formatDate(symd)}T00:00`).getDay()

/** A calendar as the service sends it. */

export const TAKEN = 2

export interface CalendarDay {
  /** As 20200501. */
  symd: string | number
  istoday?: number
  /** Somebody wants the day (1), or has it (`TAKEN`). */
  isreserve?: number
}

export interface CalendarMonth {
  title: string
  /** Weekday of its first day; 0 is Sunday. */
  week: number
  list: CalendarDay[]
}
