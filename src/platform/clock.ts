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

/** The phone's clock is behind the service's by this time. It is 0 while the phone is about right. */
const behind = shallowRef(0)

/** Up to this difference (ms), a clock counts as right. */
const TOLERANCE = 3 * 60_000

/** Returns the current time in milliseconds since the epoch. Use it instead of `Date.now()` everywhere. */
export function now(): number {
  return Date.now() + behind.value + ahead.value
}

/**
 * Corrects the time if the phone's clock is wrong. `date` is the time at which the service answered a request, and
 * `sent` the phone's own time of the request.
 */
export function compareClock(date: string | null, sent: number) {
  const time = Date.parse(date ?? '')
  if (!time) return
  // The service has answered at some time between the request and now. That may be minutes.
  const fits = (offset: number) =>
    sent + offset - TOLERANCE < time && time < Date.now() + offset + TOLERANCE
  const offset = [behind.value, 0].find(fits) ?? time - Date.now()
  if (offset === behind.value) return
  behind.value = offset
  setStorage('_BEHIND_', offset)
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
