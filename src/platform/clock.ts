import { onScopeDispose, shallowRef } from 'vue'

/** What was worked out from the time is worked out anew when the clock moves. */
const ahead = shallowRef(0)

/** Milliseconds since the epoch. Everything in the app that asks for the time asks here. */
export function now(): number {
  return Date.now() + ahead.value
}

/** Moves the app's clock against the phone's, so that it agrees with the service's. */
export function setClockAhead(milliseconds: number) {
  ahead.value = milliseconds
}

/** The local service sends along with the app by how much its operator has moved the clock. */
export function startClock() {
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  setClockAhead(start?.serverTiming?.find(({ name }) => name === 'clock')?.duration ?? 0)
}

/** Timers of a page or component: what still runs when it ends is stopped. */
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
    /** Runs once after so many milliseconds. */
    after(delay: number, run: () => void) {
      const stop = keep(() => clearTimeout(timer))
      const timer = setTimeout(() => {
        stop()
        run()
      }, delay)
      return stop
    },
    /** Runs again and again. */
    every(period: number, run: () => void) {
      const timer = setInterval(run, period)
      return keep(() => clearInterval(timer))
    },
  }
}
