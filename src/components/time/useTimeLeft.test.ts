import { effectScope, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useTimeLeft } from './useTimeLeft'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test('what is left follows the clock, also after the phone has slept', async () => {
  const over = vi.fn()
  const scope = effectScope()
  const end = ref(Date.now() + 90_500)
  const { seconds, minutes, rest } = scope.run(() => useTimeLeft(end, over))!
  expect([seconds.value, minutes.value, rest.value]).toEqual([91, 1, 31])
  vi.advanceTimersByTime(500)
  expect(seconds.value).toBe(90)

  // Asleep: the clock goes on, the timers don't.
  vi.setSystemTime(Date.now() + 60_000)
  document.dispatchEvent(new Event('visibilitychange'))
  expect(seconds.value).toBe(30)
  vi.advanceTimersByTime(30_000)
  expect(over).toHaveBeenCalledOnce()
  vi.advanceTimersByTime(60_000)
  expect([seconds.value, over.mock.calls.length]).toEqual([0, 1])

  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})
