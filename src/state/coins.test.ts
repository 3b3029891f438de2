import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { setToken, write } from '@/libs/core'
import { fakeService } from '@/testing'
import { getMyKivBi, spendCoins } from './coins'
import { useUserSrv } from './userSrv'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
vi.mock('@/platform/pages', () => ({ openPage: vi.fn(), topPage: {} }))
const { openPage } = await import('@/platform/pages')

test('a user with too few coins is sent to the coin shop, but not while the balance is unknown', () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  setToken('a token')
  expect(getMyKivBi(11)).toBe(true)
  useUserSrv().mine = { id: 1, wallet: { last_coin: 10 } as never }
  expect([getMyKivBi(10), getMyKivBi(11), getMyKivBi(11)]).toEqual([true, false, false])
  vi.advanceTimersByTime(500)
  expect(openPage).toHaveBeenCalledExactlyOnceWith('/pages/other/kivbiPay')
})

test('a retry after a lost response is not blocked by the balance that the first attempt has lowered', async () => {
  setActivePinia(createPinia())
  setToken('a token')
  const userSrv = useUserSrv()
  userSrv.mine = { id: 1, wallet: { last_coin: 10 } as never }
  let isLost = true
  fakeService({
    '/like': () => Promise.reject(new TypeError('Failed to fetch')),
    '/exchange': () => {
      if (isLost) throw new TypeError('Failed to fetch')
      return { code: 0 }
    },
    '/user/wallet': { code: 0, wallet: { last_coin: 2 } },
  })
  const exchange = () => spendCoins(8, () => write('/exchange'))
  // A lost write that costs nothing can't have lowered the balance.
  await write('/like')
  expect(getMyKivBi(11)).toBe(false)
  expect(await exchange()).toBe(false)
  expect(getMyKivBi(8)).toBe(true)
  expect(getMyKivBi(11)).toBe(false)
  // Another user with the same balance has nothing to repeat.
  const { mine } = userSrv
  const signIn = (token: string) => {
    setToken(token)
    userSrv.mine = mine
  }
  signIn('another token')
  expect(getMyKivBi(8)).toBe(false)
  signIn('a token')
  // Another payment in between changes nothing.
  expect(await spendCoins(1, async () => true)).toBe(true)
  isLost = false
  expect(await exchange()).toBe(true)
  await vi.waitFor(() => expect(userSrv.mine.wallet!.last_coin).toBe(2))
  // After a success the balance is checked again.
  expect(await exchange()).toBe(false)
})

test.each([
  ['two payments', 37, 'card lost, shake lost, card paid, shake paid, card blocked'],
  ['equal prices', 67, 'card lost, cup lost, card paid, cup paid, card blocked'],
  ['an equal price in between', 67, 'card lost, cup paid, card paid, card blocked'],
  ['a refusal in between', 37, 'card lost, cup refused, card paid, card blocked'],
  ['a lost retry', 37, 'card lost, card lost, card paid, card blocked'],
  ['a request that never arrived', 37, 'card unsent, card unsent, card paid, card blocked'],
  ['only for five minutes', 37, 'card lost, pause, card blocked, shake paid'],
  ['after a change of the clock', 37, 'card lost, clock, card paid, card blocked'],
])('each payment without a response can be repeated once: %s', async (_, coins, attempts) => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  setToken('a token')
  const userSrv = useUserSrv()
  userSrv.mine = { id: 1, wallet: { last_coin: coins } as never }
  const prices: Record<string, number> = { card: 30, cup: 30, shake: 5 }
  const paid = new Map<unknown, number>()
  const balance = () => [...paid.values()].reduce((left, price) => left - price, coins)
  let outcome = ''
  fakeService({
    '/buy': ({ body }) => {
      if (outcome === 'refused') return { code: 7 }
      if (outcome !== 'unsent') paid.set(body._once_, prices[String(body.id)]!)
      if (outcome !== 'paid') throw new TypeError('Failed to fetch')
      return { code: 0 }
    },
    '/user/wallet': () => ({ code: 0, wallet: { last_coin: balance() } }),
  })
  for (const attempt of attempts.split(', ')) {
    if (attempt === 'pause') {
      vi.advanceTimersByTime(5 * 60_000)
      continue
    }
    if (attempt === 'clock') {
      vi.setSystemTime(Date.now() + 10 * 60_000)
      continue
    }
    const [id, expected] = attempt.split(' ') as [string, string]
    outcome = expected
    const send = vi.fn(() => write('/buy', { id }))
    expect(await spendCoins(prices[id]!, send), attempt).toBe(outcome === 'paid')
    expect(send, attempt).toHaveBeenCalledTimes(outcome === 'blocked' ? 0 : 1)
    await vi.waitFor(() => expect(userSrv.mine.wallet!.last_coin).toBe(balance()))
  }
})

test('a successful request lowers the balance, a failed one reloads it', async () => {
  setActivePinia(createPinia())
  setToken('a token')
  const userSrv = useUserSrv()
  userSrv.mine = { id: 1, wallet: { last_coin: 10 } as never }
  fakeService({ '/user/wallet': { code: 0, wallet: { last_coin: 2 } } })
  const send = vi.fn(async () => ({ goods: undefined }))

  expect(await spendCoins(11, send)).toBe(false)
  expect(send).not.toHaveBeenCalled()
  expect(await spendCoins(4, send)).toEqual({ goods: undefined })
  expect(userSrv.mine.wallet!.last_coin).toBe(6)
  // The response was lost, but the service has taken the coins.
  expect(await spendCoins(4, async () => false)).toBe(false)
  expect(userSrv.mine.wallet!.last_coin).toBe(2)
})

test('a retry after a restart of the app does not lower the balance again', async () => {
  setToken('a token')
  const startWith = (last_coin: number) => {
    setActivePinia(createPinia())
    useUserSrv().mine = { id: 1, wallet: { last_coin } as never }
  }
  startWith(10)
  const answers = [() => Promise.reject(new TypeError('Failed to fetch')), () => ({ code: 0 })]
  fakeService({
    '/exchange': () => answers.shift()!(),
    '/user/wallet': { code: 0, wallet: { last_coin: 6 } },
  })
  const exchange = () => spendCoins(4, () => write('/exchange'))
  expect(await exchange()).toBe(false)
  startWith(6)
  expect(await exchange()).toBe(true)
  await vi.waitFor(() => expect(useUserSrv().mine.wallet!.last_coin).toBe(6))
})
