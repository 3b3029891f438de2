import { beforeEach, expect, test, vi } from 'vitest'
import { appVersion } from '@/platform/device'
import { setStorage } from '@/platform/storage'
import { cache } from './cache'
import { SAPI } from './config'
import { timeStamp } from './core'
import { HOUR } from './core/dates'

const row = vi.hoisted(() => ({ value: {} }))
vi.mock('@/platform/database', () => ({
  openDatabase: () => Promise.resolve({ run: () => Promise.resolve([row.value]) }),
}))

const version = `v${appVersion.name}`

beforeEach(() => {
  localStorage.clear()
  setStorage('APPDBINITv2', version)
})

test.each([
  ['stored an hour ago for two hours', {}, true],
  ['stored two hours ago for one hour', { stime: -2 * HOUR, expire: -HOUR }, false],
  ['stored while the phone’s clock was ahead', { stime: 48 * HOUR, expire: 49 * HOUR }, false],
  ['stored by another version of the app', { ver: 'v3.7.1' }, false],
])('a response that was %s', async (_, differs, isGood) => {
  const { stime, expire, ver } = { stime: -HOUR, expire: HOUR, ver: version, ...differs }
  const time = timeStamp()
  const stored = { ojson: '{"code":0}', stime: time + stime, expire: time + expire, ver }
  row.value = stored
  expect(await cache.get('home')).toEqual(isGood ? { code: 0 } : null)
  row.value = {}
  setStorage('_CACHED_', { home: { ...stored, sapi: SAPI } })
  expect(await cache.get('home')).toEqual(isGood ? { code: 0 } : null)
})

test('the copy of a response hides its row in the database', async () => {
  const time = timeStamp()
  row.value = { ojson: '{"code":0,"old":1}', stime: time, expire: time + HOUR, ver: version }
  void cache.set('home', { code: 0 }, HOUR)
  expect(await cache.get('home')).toEqual({ code: 0 })
  void cache.remove('home')
  expect(await cache.get('home')).toBeNull()

  // The app now uses another service, whose data differs.
  setStorage('_CACHED_', { home: { ...row.value, sapi: 'https://b.example' } as never })
  expect(await cache.get('home')).toBeNull()
})

test('clearing the cache also removes the copies', async () => {
  row.value = {}
  void cache.set('home', { code: 0 }, HOUR)
  void cache.clear()
  expect(await cache.get('home')).toBeNull()
})
