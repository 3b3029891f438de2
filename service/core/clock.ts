import { DAY, HOUR } from '@/libs/core/dates'

/** The operator has moved the clock forward by this time (ms). */
let ahead = 0
/** The last second for which all due work has been done. */
let done = 0

export const now = () => Date.now() + ahead
export const seconds = () => Math.floor(now() / 1000)
export const clockAhead = () => ahead

export function moveClock(seconds: number) {
  ahead += seconds * 1000
  done = 0
}

export function resetClock() {
  ahead = 0
  done = 0
}

/** Returns very different values for consecutive numbers. */
const spread = (number: number, below: number) => (number * 397) % below

/**
 * Returns a time for sample data, about this many hours ago. The minute depends on `number`, such as the record's id.
 * Otherwise all sample records would have the minute at which the service was started. A fractional number of hours is
 * exact.
 */
export const hoursBack = (hours: number, number: number): number =>
  Math.round(seconds() - hours * HOUR - (hours % 1 ? 0 : spread(number, HOUR)))

/** Returns a time between 8:00 and midnight, this many days ago. */
export function daysBack(days: number, number: number): number {
  if (days % 1) return hoursBack(days * 24, number)
  const latest = now() - days * DAY * 1000
  const time = new Date(latest).setHours(8, spread(number, 16 * 60), spread(number, 60), 0)
  return Math.floor(time / 1000) - (time > latest ? DAY : 0)
}

const duties: (() => void)[] = []

/** Registers work that depends on time, such as ending auctions. It handles everything that is due. */
export const onClockTick = (work: () => void) => void duties.push(work)

/**
 * Does all due work, at most once a second. Runs before each request, so that nobody sees or changes outdated records.
 */
export function catchUp() {
  if (done === seconds()) return
  done = seconds()
  duties.forEach((work) => work())
}
