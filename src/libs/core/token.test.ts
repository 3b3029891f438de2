import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { listen } from '@/platform/events'
import { getMyKivBi, getToken, isLogin, setStore, setToken, type CoreStore } from '.'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
vi.mock('@/platform/pages', () => ({ openPage: vi.fn(), replacePage: vi.fn() }))
const { openPage } = await import('@/platform/pages')
const { showText } = await import('@/platform/notice')

beforeEach(() => {
  setToken(null)
  vi.useFakeTimers()
  vi.clearAllMocks()
})
afterEach(() => vi.useRealTimers())

test('a burst of taps gives one prompt and one sign-in page', () => {
  expect([isLogin(), isLogin()]).toEqual([false, false])
  vi.advanceTimersByTime(1500)
  expect(showText).toHaveBeenCalledExactlyOnceWith('请先登录账号!!!', expect.anything())
  expect(openPage).toHaveBeenCalledExactlyOnceWith('/pages/signin/login')
  setToken('a token')
  expect(isLogin()).toBe(true)
})

test('signing in and out is kept, told, and loads the user once the state is there', () => {
  const told: string[] = []
  listen('onUserOnline', () => told.push('online'))
  listen('onUserOffline', () => told.push('offline'))
  const loadUser = vi.fn()
  const midStar = vi.fn()
  localStorage.setItem('dzScode', '{"scode":"1234"}')

  setToken('before the state')
  expect(localStorage.getItem('dzScode')).toBeNull()
  setStore({
    userSrv: {
      mine: { wallet: { last_coin: '10' } },
      loadUser,
      syncUserStats: vi.fn(),
      initSet: vi.fn(),
      midStar,
    },
    skillSrv: { loadServiceDetail: vi.fn() },
    imSrv: { loadUser: vi.fn() },
    squareSrv: { setCard: null },
    configSrv: {},
  } as CoreStore)
  setToken('a token')
  expect(loadUser).toHaveBeenCalledOnce()
  midStar.mockClear()
  vi.advanceTimersByTime(1500)
  expect(midStar).toHaveBeenCalledOnce()
  expect(localStorage.getItem('_TOKEN_')).toBe('"a token"')

  expect([getMyKivBi(10), getMyKivBi(11)]).toEqual([true, false])
  vi.advanceTimersByTime(500)
  expect(openPage).toHaveBeenCalledExactlyOnceWith('/pages/other/kivbiPay')

  setToken(null)
  expect([getToken(), localStorage.getItem('_TOKEN_')]).toEqual(['', null])
  // Another user begins where the last one ended.
  expect(told).toEqual(['online', 'offline', 'online', 'offline'])
})

test('the windows of the app share one sign-in', () => {
  const changeElsewhere = (stored: string | null) => {
    if (stored) localStorage.setItem('_TOKEN_', JSON.stringify(stored))
    else localStorage.removeItem('_TOKEN_')
    dispatchEvent(new StorageEvent('storage', { key: '_TOKEN_' }))
  }
  const offline = vi.fn()
  listen('onUserOffline', offline)
  setToken('a token')
  changeElsewhere(null)
  expect(offline).toHaveBeenCalledOnce()
  changeElsewhere('another')
  expect(getToken()).toBe('another')
})
