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
    '/exchange': () => {
      if (isLost) throw new TypeError('Failed to fetch')
      return { code: 0 }
    },
    '/user/wallet': { code: 0, wallet: { last_coin: 2 } },
  })
  const exchange = () => spendCoins(8, () => write('/exchange'))
  expect(await exchange()).toBe(false)
  // Only the same payment of the same user can be a retry.
  expect([8, 9].map(getMyKivBi)).toEqual([true, false])
  const { mine } = userSrv
  userSrv.mine = { ...mine, id: 2 }
  expect(getMyKivBi(8)).toBe(false)
  userSrv.mine = mine
  // Another payment in between changes nothing.
  expect(await spendCoins(1, async () => true)).toBe(true)
  isLost = false
  expect(await exchange()).toBe(true)
  await vi.waitFor(() => expect(userSrv.mine.wallet!.last_coin).toBe(2))
  // After a success the balance is checked again.
  expect(await exchange()).toBe(false)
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
