import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { compareClock, now } from './clock'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
const dateIn = (time: number) => new Date(Date.now() + time).toUTCString()
const minutesBehind = () => Math.round((now() - Date.now()) / MINUTE)

beforeEach(() => vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => vi.useRealTimers())

test.each([
  ['a clock that is a day behind', dateIn(DAY), 0, DAY],
  ['a clock that is five minutes ahead', dateIn(-5 * MINUTE), 0, -5 * MINUTE],
  ['a clock that is about right', dateIn(2 * MINUTE), 0, 0],
  ['a request that took ten minutes', dateIn(-9 * MINUTE), 10 * MINUTE, 0],
  ['a response without a time', null, 0, -2 * DAY],
  ['a response with nonsense', 'today', 0, -2 * DAY],
])('the service corrects the time: %s', (_, date, duration, correction) => {
  // An earlier correction is outdated, because the phone has moved its clock since.
  compareClock(dateIn(-2 * DAY), Date.now())
  expect(minutesBehind()).toBe(-2 * 24 * 60)
  compareClock(date, Date.now() - duration)
  expect(minutesBehind()).toBe(correction / MINUTE)
})

test('a restarted app begins with the last correction', async () => {
  compareClock(dateIn(DAY), Date.now())
  vi.resetModules()
  const clock = await import('./clock')
  // jsdom has no entries.
  Object.assign(performance, { getEntriesByType: () => [] })
  clock.startClock()
  expect(clock.now()).toBe(now())
})
