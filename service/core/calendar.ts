/*
 * Builds the days of whole months from the service clock, so moving that clock also changes the
 * current month and the day marked as today.
 */
import type { CalendarMonth } from '@/components/time/calendar'
import { dateStr } from '@/libs/core/dates'
import { now, seconds } from './clock'

/** Returns whole months, beginning with the current one. */
export function calendar(months: number): CalendarMonth[] {
  const today = dateStr(seconds(), 'Ymd')
  const current = new Date(now())
  return Array.from({ length: months }, (_, index) => {
    const first = new Date(current.getFullYear(), current.getMonth() + index, 1)
    // Day 0 of the following month is the last day of this one: `new Date(2025, 2, 0)` is 28
    // February.
    const days = new Date(first.getFullYear(), first.getMonth() + 1, 0).getDate()
    const list = Array.from({ length: days }, (_, day) => {
      const symd = `${dateStr(first.getTime(), 'Ym')}${String(day + 1).padStart(2, '0')}`
      return symd === today ? { symd, istoday: 1 } : { symd }
    })
    return { title: dateStr(first.getTime(), 'Y年m月'), week: first.getDay(), list }
  })
}
