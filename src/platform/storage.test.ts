import { afterEach, expect, test, vi } from 'vitest'
import { getStorage, removeStorage, setStorage } from './storage'

afterEach(() => vi.restoreAllMocks())

test('what a full storage refuses lasts for the run, and the value from before is gone', () => {
  setStorage('token', 'old')
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  setStorage('token', 'new')
  expect(getStorage('token')).toBe('new')
  expect(localStorage.getItem('token')).toBeNull()
  removeStorage('token')
  expect(getStorage('token')).toBeUndefined()
})

test('without any storage the app still runs', () => {
  vi.spyOn(globalThis, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('denied', 'SecurityError')
  })
  expect(getStorage('cart')).toBeUndefined()
  setStorage('cart', [1])
  expect(getStorage('cart')).toEqual([1])
})
