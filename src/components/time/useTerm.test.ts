import { createApp, effectScope, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { termFromNow, termLabel, timeFields, useTerm } from './useTerm'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test.each([
  [0, '00 00 00 00', '00 00 00'],
  [59, '00 00 00 59', '00 00 59'],
  [90061, '01 01 01 01', '25 01 01'],
  [360000, '04 04 00 00', '100 00 00'],
  [86400 * 100 - 1, '99 23 59 59', '2399 59 59'],
])('%i seconds are split with and without days', (seconds, withDays, without) => {
  expect(timeFields(seconds).join(' ')).toBe(withDays)
  expect(timeFields(seconds, false).join(' ')).toBe(without)
})

test('counts down to the start, then to the end, and continues after an extension', async () => {
  const over = vi.fn()
  const term = ref(termFromNow({ stime: 10, ltime: 70 }))
  const scope = effectScope()
  const timer = createApp({}).runWithContext(() => scope.run(() => useTerm(term, over)))!
  const told = () => [termLabel(timer), timer.seconds]
  expect(told()).toEqual(['距离开始', 10])
  vi.advanceTimersByTime(10_000)
  expect(told()).toEqual(['距离结束', 60])
  vi.advanceTimersByTime(60_000)
  expect([timer.over, over.mock.calls.length]).toEqual([true, 1])

  term.value = termFromNow({ ltime: 300 })
  await nextTick()
  expect(told()).toEqual(['距离结束', 300])
  expect(termLabel(timer, 2)).toBe('第2次加时')
  scope.stop()
})
