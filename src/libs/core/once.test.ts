import { expect, test, vi } from 'vitest'
import { beginWrite } from './once'

test('what met no answer has its key again, until something else is done to the same thing', () => {
  const follow = (touserid: number, isfocus: number) => {
    const { keys, answered } = beginWrite('/follow', { touserid, isfocus })
    return { key: keys._once_, answered: () => answered(true) }
  }
  const lost = follow(1, 1)
  follow(2, 1).answered()
  expect(follow(1, 1).key).toBe(lost.key)
  follow(1, 0).answered()
  const anew = follow(1, 1)
  expect(anew.key).not.toBe(lost.key)
  anew.answered()
  expect(follow(1, 1).key).not.toBe(anew.key)
})

test.each([
  ['the same again', 1, [0], true],
  ['once more, soon after the last try', 1, [4, 4], true],
  ['from another state', 2, [0], false],
  ['after the user has given up', 1, [5], false],
])('a write after a lost response: %s', (_, from, minutes, isRetry) => {
  vi.useFakeTimers()
  const bid = (from: number) => beginWrite('/bid', { id: 1, coins: 10, from })
  let last = bid(1)
  for (const pause of minutes) {
    vi.advanceTimersByTime(pause * 60_000)
    last = bid(from)
  }
  expect(last.isRetry).toBe(isRetry)
  last.answered(true)
  vi.useRealTimers()
})

test('a corrected form names its earlier tries, until one of them was answered with success', () => {
  const publish = (amount: number) => beginWrite('/publish', { amount })
  const [lost, refused] = [publish(12), publish(0)]
  refused.answered(false)
  const last = publish(120)
  expect(last.keys._earlier_).toEqual([lost.keys._once_, refused.keys._once_])
  last.answered(true)
  expect(publish(13).keys).not.toHaveProperty('_earlier_')
})
