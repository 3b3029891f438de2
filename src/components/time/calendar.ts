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
