import { afterEach, expect, test, vi } from 'vitest'
import { getStorage, removeStorage, setStorage } from './storage'

afterEach(() => vi.restoreAllMocks())

test('what a full storage refuses lasts for the run, and the value from before is gone', () => {
  setStorage('_UUID_', 'old')
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  setStorage('_UUID_', 'new')
  expect(getStorage('_UUID_')).toBe('new')
  expect(localStorage.getItem('_UUID_')).toBeNull()
  removeStorage('_UUID_')
  expect(getStorage('_UUID_')).toBeUndefined()
})

test('without any storage the app still runs', () => {
  vi.spyOn(globalThis, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('denied', 'SecurityError')
  })
  expect(getStorage('_UUID_')).toBeUndefined()
  setStorage('_UUID_', 'new')
  expect(getStorage('_UUID_')).toBe('new')
})
