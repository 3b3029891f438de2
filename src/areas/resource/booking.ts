import { TAKEN, type CalendarMonth } from '@/components/time/calendar'
import { dateStr, dayInChina, formatDate } from '@/libs/core/dates'

/**
 * Booking of a support placement: its days, selected on a calendar, and its quantity. A day is a number such as
 * 20200501.
 */

/** Result of the placement calendar. */
export interface SelectedDays {
  /** First and last day, such as 2020/05/01~2020/05/03. */
  select: string
  /** The same span for display. A single day is written only once. */
  symds: string
  /** Number of days. */
  value: number
}

declare module '@/platform/storage' {
  interface Stored {
    dzSelectDay: SelectedDays
  }
}

/**
 * Returns the selection after a tap on a day: nothing, a single day, or the first and last day of a span. A tap on
 * either end removes it, a tap outside the span extends it.
 */
export function pickDay(chosen: readonly number[], day: number): number[] {
  if (chosen.includes(day)) return chosen.filter((other) => other !== day)
  const days = [...chosen, day]
  return days.length === 1 ? days : [Math.min(...days), Math.max(...days)]
}

/** Maximum number of days in one booking. */
const LONGEST = 366

/**
 * Returns every day of a span, or none if the text is not a span. Stops at one day above the maximum, which is enough
 * to detect a span that is too long.
 */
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

/** Formats a single day or a span. */
export function selectedDays(first: number, last = first): SelectedDays {
  const select = `${written(first)}~${written(last)}`
  return {
    select,
    symds: first === last ? written(first) : select,
    value: daysOf(select).length,
  }
}

/** Other calendars store a single day under the same key. */
export function isSelectedDays(kept: unknown): kept is SelectedDays {
  const { select, symds, value } = (kept ?? {}) as Partial<SelectedDays>
  return !!select && !!symds && !!value
}

/** Reads the calendar of a placement: the service's current day, and the days that are already booked. */
export function readCalendar(months: readonly CalendarMonth[]) {
  const days = months.flatMap(({ list }) => list)
  const today = Number(days.find(({ istoday }) => istoday)?.symd ?? dayInChina())
  const taken = days.filter(({ isreserve }) => isreserve === TAKEN)
  return { today, taken: taken.map(({ symd }) => Number(symd)) }
}

/** Returns why the selected days can no longer be booked, if so. */
export function daysObstacle(span: string, months: readonly CalendarMonth[]): string | undefined {
  const { today, taken } = readCalendar(months)
  const days = daysOf(span)
  if (!days.every((day) => day > today)) return '投放时间已过'
  return days.some((day) => taken.includes(day)) ? '投放时间已被预订' : undefined
}

/** Returns why this booking is not possible, if so. */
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
