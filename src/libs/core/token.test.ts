import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { onEvent } from '@/platform/events'
import { getToken, isLogin, setToken, signOut } from '.'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
vi.mock('@/platform/pages', () => ({
  openPage: vi.fn(),
  replacePage: vi.fn(),
  topPage: { value: 'a page' },
  livePages: [],
}))
const { openPage, topPage } = await import('@/platform/pages')
const { showText } = await import('@/platform/notice')

beforeEach(() => {
  setToken(null)
  vi.useFakeTimers()
  vi.clearAllMocks()
})
afterEach(() => vi.useRealTimers())

test('repeated taps show one prompt and one sign-in page', () => {
  expect([isLogin(), isLogin()]).toEqual([false, false])
  vi.advanceTimersByTime(1500)
  expect(showText).toHaveBeenCalledExactlyOnceWith('请先登录账号!!!', expect.anything())
  expect(openPage).toHaveBeenCalledExactlyOnceWith('/pages/signin/login')
  setToken('a token')
  expect(isLogin()).toBe(true)
})

test('the sign-in page does not open after the user has left the page', () => {
  isLogin()
  Object.assign(topPage, { value: 'another page' })
  vi.advanceTimersByTime(1500)
  expect(openPage).not.toHaveBeenCalled()
})

test('signing in and out updates the storage and sends events', () => {
  const told: string[] = []
  onEvent('onUserOnline', () => told.push('online'))
  onEvent('onUserOffline', () => told.push('offline'))
  localStorage.setItem('dzScode', '{"scode":"1234"}')
  setToken('a token')
  expect(localStorage.getItem('dzScode')).toBeNull()
  expect(localStorage.getItem('_TOKEN_')).toBe('"a token"')
  // The next user finds nothing of the previous one except the cart. Not even their choice between real name and
  // anonymity is kept.
  localStorage.setItem('dzShopping', '[]')
  localStorage.setItem('_anonyState_', '0')
  setToken('another')
  setToken(null)
  expect([getToken(), localStorage.getItem('_TOKEN_')]).toEqual(['', null])
  expect(told).toEqual(['online', 'offline', 'online', 'offline'])
  expect(localStorage.getItem('dzShopping')).toBe('[]')
  expect(localStorage.getItem('_anonyState_')).toBeNull()
  // Signing out on purpose also deletes the cart.
  signOut()
  expect(localStorage.getItem('dzShopping')).toBeNull()
})

test.each([
  ['open', new StorageEvent('storage', { key: '_TOKEN_' })],
  ['in the browser’s history', new PageTransitionEvent('pageshow', { persisted: true })],
])('the windows of the app share one sign-in, also while one is %s', (_state, event) => {
  const changeElsewhere = (stored: string | null) => {
    if (stored) localStorage.setItem('_TOKEN_', JSON.stringify(stored))
    else localStorage.removeItem('_TOKEN_')
    dispatchEvent(event)
  }
  const offline = vi.fn()
  onEvent('onUserOffline', offline)
  setToken('a token')
  changeElsewhere(null)
  expect(offline).toHaveBeenCalledOnce()
  changeElsewhere('another')
  expect(getToken()).toBe('another')
})
