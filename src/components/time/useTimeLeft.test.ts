import { createApp, effectScope, nextTick, ref, type EffectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { compareClock } from '@/platform/clock'
import { useTimeLeft } from './useTimeLeft'
import { useToday } from './useToday'

let scope: EffectScope
beforeEach(() => {
  vi.useFakeTimers()
  scope = effectScope()
})
afterEach(() => vi.useRealTimers())

/** Runs a composable as in the setup of a component. */
const inApp = <Result>(setUp: () => Result): Result =>
  createApp({}).runWithContext(() => scope.run(setUp))!

test('the countdown follows the clock and pauses while the app is hidden', async () => {
  const hidden = vi.spyOn(document, 'hidden', 'get')
  const hide = async (value: boolean) => {
    hidden.mockReturnValue(value)
    document.dispatchEvent(new Event('visibilitychange'))
    await nextTick()
  }
  const over = vi.fn()
  const end = ref(Date.now() + 90_500)
  const { seconds } = inApp(() => useTimeLeft(end, over))
  expect(seconds.value).toBe(91)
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

test('a phone that moves its clock ends a countdown and the day only until the next response', async () => {
  vi.setSystemTime('2027-03-08T12:00+08:00')
  const { seconds } = inApp(() => useTimeLeft(Date.now() + 3600_000))
  const today = inApp(() => useToday())
  const shown = () => [seconds.value, today.value]
  vi.setSystemTime('2027-03-09T12:00+08:00')
  vi.advanceTimersByTime(1000)
  expect(shown()).toEqual([0, '20270309'])
  compareClock('Mon, 08 Mar 2027 04:30:00 GMT', Date.now())
  await nextTick()
  expect(shown()).toEqual([1800, '20270308'])
  scope.stop()
})
