import { onScopeDispose, shallowRef } from 'vue'
import { getStorage, setStorage } from './storage'

declare module './storage' {
  interface Stored {
    /** Last value of `behind`. Without it, a restarted app would begin with the wrong time. */
    _BEHIND_: number
  }
}

/*
 * Offsets of the app's clock in milliseconds. They are reactive, so values computed from the time update when the clock
 * moves.
 */

/** The operator of the local service has moved the clock forward by this time. */
const ahead = shallowRef(0)

/** The phone's clock is behind the service's by this time. It is 0 while the phone is right. */
const behind = shallowRef(0)

/**
 * A server may still name the previous second for this time (ms). Its response must not move the clock, because
 * countdowns would jump back. With a larger value, an auction could end on the screen before its last bids.
 */
const TOLERANCE = 50

/** Returns the current time in milliseconds since the epoch. Use it instead of `Date.now()` everywhere. */
export function now(): number {
  return Date.now() + behind.value + ahead.value
}

/**
 * Corrects the time if the phone's clock is wrong. `date` is the time at which the service answered a request, and
 * `sent` the phone's own time of the request.
 *
 * The service answered at some time between the request and now, and `date` has whole seconds. The correction stays as
 * long as it agrees with both. Otherwise the app takes the earliest possible time, because an auction must not end on
 * the screen before its last bids.
 */
export function compareClock(date: string | null, sent: number) {
  const time = Date.parse(date ?? '')
  if (!time) return
  const isAhead = sent + behind.value >= time + 1000 + TOLERANCE
  const isBehind = Date.now() + behind.value < time
  if (!isAhead && !isBehind) return
  behind.value = time - Date.now()
  setStorage('_BEHIND_', behind.value)
}

/** Sets by how many milliseconds the operator of the local service has moved the clock. */
export function setClockAhead(milliseconds: number) {
  ahead.value = milliseconds
}

/**
 * Reads the last correction, and the offset that the local service sends with the app. Its operator can move the clock.
 */
export function startClock() {
  behind.value = getStorage('_BEHIND_') ?? 0
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  setClockAhead(start?.serverTiming?.find(({ name }) => name === 'clock')?.duration ?? 0)
}

/** Timers of a page or component. They stop when it is unmounted. */
export function useTimers() {
  const stops = new Set<() => void>()
  onScopeDispose(() => stops.forEach((stop) => stop()))

  function keep(stop: () => void) {
    stops.add(stop)
    return () => {
      stops.delete(stop)
      stop()
    }
  }

  return {
    /** Runs a function once after a delay (ms). */
    after(delay: number, run: () => void) {
      const stop = keep(() => clearTimeout(timer))
      const timer = setTimeout(() => {
        stop()
        run()
      }, delay)
      return stop
    },
    /** Runs a function repeatedly. The period is in milliseconds. */
    every(period: number, run: () => void) {
      const timer = setInterval(run, period)
      return keep(() => clearInterval(timer))
    },
  }
}
