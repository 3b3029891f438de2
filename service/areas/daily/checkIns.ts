import type { SignCalendarDay, WeekSignDay } from '@/areas/daily/dailySrv'
import { dateStr, DAY } from '@/libs/core/dates'
import { now, seconds } from '../../core/clock'

/** Days on which a fan checked in for a star, newest first, such as 20200501. */
export type CheckIns = string[]

export const dayBefore = (daysAgo = 0) => dateStr(seconds() - daysAgo * DAY, 'Ymd')

/** Sample check-ins: an unbroken series at the end, and earlier days with occasional gaps. */
export const checkedIn = (total: number, inRow: number, lastDaysAgo = 1): CheckIns =>
  Array.from({ length: total }, (_, index) => {
    const gaps = index < inRow ? 0 : Math.floor((index - inRow) / 9) + 1
    return dayBefore(lastDaysAgo + index + gaps)
  })

/** Returns the number of consecutive days. A missing check-in today doesn't break the series yet. */
export function streakOf(days: CheckIns): number {
  const first = days[0] === dayBefore() ? 0 : 1
  const end = days.findIndex((day, index) => day !== dayBefore(first + index))
  return end < 0 ? days.length : end
}

/** Returns consecutive days, counted from the first of this month (1). `first` may be 0 or negative. */
function daysFrom(first: number, count: number): Date[] {
  const today = new Date(now())
  return Array.from(
    { length: count },
    (_, index) => new Date(today.getFullYear(), today.getMonth(), first + index),
  )
}

/** This week, starting on Monday. Missed days can't be checked in later. */
export function weekOf(days: CheckIns): WeekSignDay[] {
  const today = new Date(now())
  const monday = today.getDate() - ((today.getDay() + 6) % 7)
  return daysFrom(monday, 7).map((date) => {
    const symd = dateStr(date.getTime(), 'Ymd')
    const missed = symd < dayBefore() ? -1 : 0
    return { md: dateStr(date.getTime(), 'm.d'), issign: days.includes(symd) ? 1 : missed }
  })
}

/** This month, padded to whole weeks that start on Sunday. */
export function monthOf(days: CheckIns): SignCalendarDay[] {
  const [first] = daysFrom(1, 1) as [Date]
  const length = new Date(first.getFullYear(), first.getMonth() + 1, 0).getDate()
  const weeks = Math.ceil((first.getDay() + length) / 7)
  return daysFrom(1 - first.getDay(), weeks * 7).map((date) => {
    const symd = dateStr(date.getTime(), 'Ymd')
    const disabled = date.getMonth() === first.getMonth() ? 0 : 1
    return { day: date.getDate(), symd, disabled, issign: days.includes(symd) ? 1 : 0 }
  })
}
