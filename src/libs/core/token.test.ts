import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { onEvent } from '@/platform/events'
import { getToken, isLogin, setToken, signOut } from '.'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
vi.mock('@/platform/pages', () => ({
  openPage: vi.fn(),
  replacePage: vi.fn(),
  topPage: { value: 'a page' },
}))
const { openPage, topPage } = await import('@/platform/pages')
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

test('who has left the page meanwhile is not led to the sign-in', () => {
  isLogin()
  Object.assign(topPage, { value: 'another page' })
  vi.advanceTimersByTime(1500)
  expect(openPage).not.toHaveBeenCalled()
})

test('signing in and out is kept and told', () => {
  const told: string[] = []
  onEvent('onUserOnline', () => told.push('online'))
  onEvent('onUserOffline', () => told.push('offline'))
  localStorage.setItem('dzScode', '{"scode":"1234"}')
  setToken('a token')
  expect(localStorage.getItem('dzScode')).toBeNull()
  expect(localStorage.getItem('_TOKEN_')).toBe('"a token"')
  // Another user finds nothing of the last one but the cart: speaking under the own name is their own choice.
  localStorage.setItem('dzShopping', '[]')
  localStorage.setItem('_anonyState_', '0')
  setToken('another')
  setToken(null)
  expect([getToken(), localStorage.getItem('_TOKEN_')]).toEqual(['', null])
  expect(told).toEqual(['online', 'offline', 'online', 'offline'])
  expect(localStorage.getItem('dzShopping')).toBe('[]')
  expect(localStorage.getItem('_anonyState_')).toBeNull()
  // Who signs out by themselves leaves no cart either.
  signOut()
  expect(localStorage.getItem('dzShopping')).toBeNull()
})

test('the windows of the app share one sign-in', () => {
  const changeElsewhere = (stored: string | null) => {
    if (stored) localStorage.setItem('_TOKEN_', JSON.stringify(stored))
    else localStorage.removeItem('_TOKEN_')
    dispatchEvent(new StorageEvent('storage', { key: '_TOKEN_' }))
  }
  const offline = vi.fn()
  onEvent('onUserOffline', offline)
  setToken('a token')
  changeElsewhere(null)
  expect(offline).toHaveBeenCalledOnce()
  changeElsewhere('another')
  expect(getToken()).toBe('another')
})
