import { TAKEN, type CalendarMonth } from '@/components/time/calendar'
import { dateStr, dayInChina, formatDate } from '@/libs/core/dates'

/**
 * How a support placement is booked: its days, picked on a calendar, and how many of it. A day is a number:
 * 20200501.
 */

/** What the calendar of a placement hands back. */
export interface SelectedDays {
  /** First and last day, as 2020/05/01~2020/05/03. */
  select: string
  /** The span as people read it: a single day stands alone. */
  symds: string
  /** How many they are. */
  value: number
}

declare module '@/platform/storage' {
  interface Stored {
    dzSelectDay: SelectedDays
  }
}

/**
 * The chosen days after a tap on one: none, a single day, or the first and the last of a span. A tap on
 * either end takes it back, one outside of the span makes it longer.
 */
export function pickDay(chosen: readonly number[], day: number): number[] {
  if (chosen.includes(day)) return chosen.filter((other) => other !== day)
  const days = [...chosen, day]
  return days.length === 1 ? days : [Math.min(...days), Math.max(...days)]
}

/** The most days that can be booked at once. */
const LONGEST = 366

/** Every day of a span as it is written: none when it is no span. One that is too long has a day more than allowed. */
export function daysOf(span: string): number[] {
  const [, first, last] = /^(\d{4}\/\d\d\/\d\d)~(\d{4}\/\d\d\/\d\d)$/.exec(span) ?? []
  if (!first || !last) return []
  const days: number[] = []
  const end = new Date(last)
  for (const day = new Date(first); day <= end && days.length <= LONGEST;) {
    days.push(Number(dateStr(day.getTime(), 'Ymd')))
    day.setDate(day.getDate() + 1)
  }
  return days
}

const written = (day: number) => formatDate(day).replaceAll('-', '/')

/** Writes one day, or the first and the last. */
export function selectedDays(first: number, last = first): SelectedDays {
  const select = `${written(first)}~${written(last)}`
  return {
    select,
    symds: first === last ? written(first) : select,
    value: daysOf(select).length,
  }
}

/** Other calendars hand back a day of their own in the same place. */
export function isSelectedDays(kept: unknown): kept is SelectedDays {
  const { select, symds, value } = (kept ?? {}) as Partial<SelectedDays>
  return !!select && !!symds && !!value
}

/** What the calendar of a placement tells: which day it is for the service, and those that others have booked. */
export function readCalendar(months: readonly CalendarMonth[]) {
  const days = months.flatMap(({ list }) => list)
  const today = Number(days.find(({ istoday }) => istoday)?.symd ?? dayInChina())
  const taken = days.filter(({ isreserve }) => Number(isreserve) === TAKEN)
  return { today, taken: taken.map(({ symd }) => Number(symd)) }
}

/** Why the days that were chosen once can't be booked any more; nothing when they can. */
export function daysObstacle(span: string, months: readonly CalendarMonth[]): string | undefined {
  const { today, taken } = readCalendar(months)
  const days = daysOf(span)
  if (!days.every((day) => day > today)) return '投放时间已过'
  return days.some((day) => taken.includes(day)) ? '投放时间已被预订' : undefined
}

/** Why a placement can't be booked like this; nothing when it can. */
export function bookingObstacle(
  { reserve, nums }: { reserve: string; nums: number },
  { minsize, iscdate }: { minsize: number; iscdate: number },
): string | undefined {
  const days = daysOf(reserve).length
  if (!days) return '请选择日期'
  if (days > LONGEST) return `一次最多预订${LONGEST}天`
  const least = iscdate ? 1 : Math.max(minsize, 1)
  if (!Number.isInteger(nums) || nums < least) return `该资源最低${least}份起预定.`
  return undefined
}
