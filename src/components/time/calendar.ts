import { formatDate } from '@/libs/core/dates'

/** Every week begins like this. */
export const WEEKDAYS = [...'一二三四五六日']

/** The column of a day, as 20200501, under its weekday. */
export const columnOf = (symd: string | number) =>
  ((new Date(`${formatDate(symd)}T00:00`).getDay() + 6) % 7) + 1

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
