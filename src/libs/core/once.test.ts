import { expect, test, vi } from 'vitest'
import { beginWrite, setWriter } from './once'
import { setToken } from './token'

test('a retry sends the same key, until another write changes the same record', () => {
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
  ['equal content', 1, [0], true],
  ['a second retry, soon after the first one', 1, [4, 4], true],
  ['from another state', 2, [0], false],
  ['five minutes later', 1, [5], false],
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

test.each([
  ['10 minutes forward', 10, 0, true],
  ['a day back', -24 * 60, 0, true],
  ['a day back, five minutes later', -24 * 60, 5, false],
])('a retry after the phone has moved its clock: %s', (_, moved, pause, isRetry) => {
  vi.useFakeTimers()
  const buy = () => beginWrite('/buy', { id: 2 })
  buy()
  vi.setSystemTime(Date.now() + moved * 60_000)
  vi.advanceTimersByTime(pause * 60_000)
  const last = buy()
  expect(last.isRetry).toBe(isRetry)
  last.answered(true)
  vi.useRealTimers()
})

test('a corrected form names its earlier attempts, until one of them succeeds', () => {
  const publish = (amount: number) => beginWrite('/publish', { amount })
  const [lost, refused] = [publish(12), publish(0)]
  refused.answered(false)
  const last = publish(120)
  expect(last.keys._earlier_).toEqual([lost.keys._once_, refused.keys._once_])
  last.answered(true)
  expect(publish(13).keys).not.toHaveProperty('_earlier_')
})

test('another user who sends the same gets a new key, and the first one can still retry', () => {
  const buy = () => beginWrite('/buy', { id: 1 })
  const signIn = (token: string, userid: number) => {
    setToken(token)
    setWriter(userid)
  }
  setToken('a token')
  const lost = buy().keys._once_
  // The user's data arrives only now.
  setWriter(1)
  expect(buy().keys._once_).toBe(lost)

  signIn('a token of another user', 2)
  const other = buy()
  expect(JSON.stringify(other.keys)).not.toContain(lost)
  other.answered(true)
  signIn('a new token', 1)
  expect(buy().keys._once_).toBe(lost)
})

test.each([
  ['a retry counts once', { id: 1 }, 4, true],
  ['five minutes later, it is a new write', { id: 1 }, 5, false],
  ['no hash of a password is stored', { id: 1, loginpw: 'secret' }, 0, false],
])('after the phone has discarded the page: %s', async (_, body, minutes, isRetry) => {
  vi.useFakeTimers()
  setToken('a token')
  const lost = beginWrite('/buy', body)
  vi.advanceTimersByTime(minutes * 60_000)
  vi.resetModules()
  const once = await import('./once')
  expect(once.beginWrite('/buy', body).keys._once_ === lost.keys._once_).toBe(isRetry)
  vi.useRealTimers()
})

test('a write that was lost in one window can be retried in every window, until one succeeds', async () => {
  setToken('a token')
  const openWindow = () => {
    vi.resetModules()
    return import('./once')
  }
  const buy = ({ beginWrite }: Awaited<ReturnType<typeof openWindow>>) =>
    beginWrite('/buy', { id: 5 })
  const [first, second] = [await openWindow(), await openWindow()]
  const lost = buy(first).keys._once_
  second.beginWrite('/like', { id: 1 }).answered(true)
  expect(buy(await openWindow()).keys._once_).toBe(lost)
  const retry = buy(second)
  expect(retry.keys._once_).toBe(lost)
  retry.answered(true)
  expect(buy(await openWindow()).isRetry).toBe(false)
})

test('a retry after the phone has discarded the page and corrected its clock', async () => {
  vi.useFakeTimers()
  setToken('a token')
  const buy = { id: 3 }
  const lost = beginWrite('/buy', buy)
  const date = new Date().toUTCString()
  vi.setSystemTime(Date.now() + 10 * 60_000)
  vi.resetModules()
  const once = await import('./once')
  const { compareClock } = await import('@/platform/clock')
  compareClock(date, Date.now())
  expect(once.beginWrite('/buy', buy).keys._once_).toBe(lost.keys._once_)
  vi.useRealTimers()
})
