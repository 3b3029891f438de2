import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { compareClock, now } from './clock'

const SECOND = 1000
const MINUTE = 60 * SECOND
const DAY = 24 * 60 * MINUTE

/** Each test begins on a phone that is right. */
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2027, 2, 8, 12) })
  compareClock(new Date().toUTCString(), Date.now())
})
afterEach(() => vi.useRealTimers())

/** Handles the response to a request of some duration (ms), on a phone whose clock is ahead by `ahead`. */
function answer(ahead: number, duration = 50) {
  const sent = Date.now()
  vi.setSystemTime(sent + duration)
  compareClock(new Date(Date.now() - ahead).toUTCString(), sent)
  return Date.now() - ahead - now()
}

/** Returns the delays of the app's clock after each of 20 responses. */
const delaysOf = (ahead: number) =>
  Array.from({ length: 20 }, () => {
    vi.setSystemTime(Date.now() + 730)
    return answer(ahead)
  })

test.each([
  ['five seconds ahead', 5 * SECOND],
  ['five seconds behind', -5 * SECOND],
  ['a day ahead', DAY],
  ['right again', 0],
  ['a day behind', -DAY],
])(
  'on a phone whose clock is %s, the time is right within a second and never early',
  (_, ahead) => {
    const delays = delaysOf(ahead)
    expect(Math.min(...delays)).toBeGreaterThanOrEqual(0)
    expect(Math.max(...delays)).toBeLessThan(SECOND + 50)
    // Each response narrows it down.
    expect(delays.at(-1)).toBeLessThan(100)
  },
)

test.each([
  ['a slow response', () => answer(0, 10 * MINUTE)],
  ['a response without a time', () => compareClock(null, Date.now())],
  ['a response with nonsense', () => compareClock('today', Date.now())],
  [
    'a server that still names the previous second',
    () => {
      vi.setSystemTime(Math.ceil(Date.now() / SECOND) * SECOND + 20)
      compareClock(new Date(Date.now() - 30).toUTCString(), Date.now())
    },
  ],
])('%s does not change the time of a phone that is right', (_, receive) => {
  receive()
  expect(now()).toBe(Date.now())
})

test('a phone that is only a fraction of a second ahead is corrected, too', () => {
  expect(delaysOf(200).at(-1)).toBeGreaterThanOrEqual(0)
})

test('a restarted app begins with the last correction', async () => {
  answer(-DAY)
  vi.resetModules()
  const clock = await import('./clock')
  // jsdom has no entries.
  Object.assign(performance, { getEntriesByType: () => [] })
  clock.startClock()
  expect(clock.now()).toBe(now())
})
