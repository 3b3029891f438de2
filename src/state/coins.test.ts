import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { setToken, write } from '@/libs/core'
import { fakeService } from '@/testing'
import { getMyKivBi, spendCoins } from './coins'
import { useUserSrv } from './userSrv'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
vi.mock('@/platform/pages', () => ({ openPage: vi.fn(), topPage: {} }))
const { openPage } = await import('@/platform/pages')

test('who has too few coins is led to where they buy some, but not before it is known', () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  setToken('a token')
  expect(getMyKivBi(11)).toBe(true)
  useUserSrv().mine = { id: 1, wallet: { last_coin: 10 } as never }
  expect([getMyKivBi(10), getMyKivBi(11), getMyKivBi(11)]).toEqual([true, false, false])
  vi.advanceTimersByTime(500)
  expect(openPage).toHaveBeenCalledExactlyOnceWith('/pages/other/kivbiPay')
})

test('who tries again after a lost answer is not told that the coins are missing which have paid for it', async () => {
  setActivePinia(createPinia())
  setToken('a token')
  const userSrv = useUserSrv()
  userSrv.mine = { id: 1, wallet: { last_coin: 10 } as never }
  let isLost = true
  fakeService({
    '/exchange': () => {
      if (isLost) throw new TypeError('Failed to fetch')
      return { code: 0 }
    },
    '/user/wallet': { code: 0, wallet: { last_coin: 2 } },
  })
  const exchange = () => spendCoins(8, () => write('/exchange'))
  expect(await exchange()).toBe(false)
  isLost = false
  expect(await exchange()).toBe(true)
  await vi.waitFor(() => expect(userSrv.mine.wallet!.last_coin).toBe(2))
  // From then on the balance counts again.
  expect(await exchange()).toBe(false)
})

test('coins are spent only by a call that succeeded, and counted anew after one that failed', async () => {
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
  // The answer got lost, but the coins are gone.
  expect(await spendCoins(4, async () => false)).toBe(false)
  expect(userSrv.mine.wallet!.last_coin).toBe(2)
})
