import { createApp, effectScope, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useTimeLeft } from './useTimeLeft'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test('the countdown follows the clock and pauses while the app is hidden', async () => {
  const hidden = vi.spyOn(document, 'hidden', 'get')
  const hide = async (value: boolean) => {
    hidden.mockReturnValue(value)
    document.dispatchEvent(new Event('visibilitychange'))
    await nextTick()
  }
  const over = vi.fn()
  const scope = effectScope()
  const end = ref(Date.now() + 90_500)
  const { seconds, minutes, rest } = createApp({}).runWithContext(() =>
    scope.run(() => useTimeLeft(end, over)),
  )!
  expect([seconds.value, minutes.value, rest.value]).toEqual([91, 1, 31])
  vi.advanceTimersByTime(500)
  expect(seconds.value).toBe(90)

  await hide(true)
  expect(vi.getTimerCount()).toBe(0)
  vi.setSystemTime(Date.now() + 60_000)
  await hide(false)
  expect(seconds.value).toBe(30)
  vi.advanceTimersByTime(30_000)
  expect(over).toHaveBeenCalledOnce()
  vi.advanceTimersByTime(60_000)
  expect([seconds.value, over.mock.calls.length]).toEqual([0, 1])

  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})
