import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { setToken } from '@/libs/core'
import { getMyKivBi } from './coins'
import { useUserSrv } from './userSrv'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
vi.mock('@/platform/pages', () => ({ openPage: vi.fn() }))
const { openPage } = await import('@/platform/pages')

test('who has too few coins is led to where they buy some, but not before it is known', () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  setToken('a token')
  expect(getMyKivBi(11)).toBe(true)
  useUserSrv().mine = { id: 1, wallet: { last_coin: 10 } as never }
  expect([getMyKivBi(10), getMyKivBi(11)]).toEqual([true, false])
  vi.advanceTimersByTime(500)
  expect(openPage).toHaveBeenCalledExactlyOnceWith('/pages/other/kivbiPay')
})
