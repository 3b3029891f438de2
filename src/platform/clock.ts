import { onScopeDispose, shallowRef } from 'vue'

/**
 * Offset of the app's clock in milliseconds. It is reactive, so values computed from the time update when the clock
 * moves.
 */
const ahead = shallowRef(0)

/** Returns the current time in milliseconds since the epoch. Use it instead of `Date.now()` everywhere. */
export function now(): number {
  return Date.now() + ahead.value
}

/** Sets the offset between the phone's clock and the service's. */
export function setClockAhead(milliseconds: number) {
  ahead.value = milliseconds
}

/** Reads the offset that the local service sends with the app. Its operator can move the clock. */
export function startClock() {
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
