import { afterEach, expect, test, vi } from 'vitest'
import { getStorage, pageValues, removeStorage, setPageValue, setStorage } from './storage'

afterEach(() => vi.restoreAllMocks())

test('with full storage a new value lasts until the app closes, and the old one is removed', () => {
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

test('the app works without storage', () => {
  for (const storage of ['localStorage', 'sessionStorage'] as const) {
    vi.spyOn(globalThis, storage, 'get').mockImplementation(() => {
      throw new DOMException('denied', 'SecurityError')
    })
  }
  expect(getStorage('_UUID_')).toBeUndefined()
  setStorage('_UUID_', 'new')
  expect(getStorage('_UUID_')).toBe('new')
  setPageValue(0, 'code', 1)
  expect(pageValues(0)).toEqual({})
})

test('with full storage the copies of responses make room for other values', () => {
  const { setItem } = Storage.prototype
  localStorage.setItem('_CACHED_', '{}')
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, ...entry) {
    if (this.getItem('_CACHED_')) throw new DOMException('full', 'QuotaExceededError')
    setItem.apply(this, entry)
  })
  setStorage('_UUID_', 'new')
  expect(localStorage.getItem('_UUID_')).toBe('"new"')
})
