import { DAY, HOUR } from '@/libs/core/dates'

/** The service's clock; the operator can move it. */
let ahead = 0
/** The second for which everything that came due has been done. */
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

/** Differs much from one number to the next. */
const spread = (number: number, below: number) => (number * 397) % below

/**
 * For sample data: some minute of the hour so many hours ago, as follows from a number, such as the id of the
 * record. Else everything would have happened at the minute at which the service was started. A broken number
 * of hours is exact.
 */
export const hoursBack = (hours: number, number: number): number =>
  Math.round(seconds() - hours * HOUR - (hours % 1 ? 0 : spread(number, HOUR)))

/** Some time between eight and midnight, so many days back. */
export function daysBack(days: number, number: number): number {
  if (days % 1) return hoursBack(days * 24, number)
  const latest = now() - days * DAY * 1000
  const time = new Date(latest).setHours(8, spread(number, 16 * 60), spread(number, 60), 0)
  return Math.floor(time / 1000) - (time > latest ? DAY : 0)
}

const duties: (() => void)[] = []

/** What time does, such as ending an auction: the work looks for all that has come due. */
export const onTime = (work: () => void) => void duties.push(work)

/** Nobody sees or changes the records before everything that has come due is done, which is by the second. */
export function catchUp() {
  if (done === seconds()) return
  done = seconds()
  duties.forEach((work) => work())
}
