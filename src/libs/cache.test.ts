import { beforeEach, expect, test, vi } from 'vitest'
import { appVersion } from '@/platform/device'
import { setStorage } from '@/platform/storage'
import { cache } from './cache'
import { timeStamp } from './core'
import { HOUR } from './core/dates'

const row = vi.hoisted(() => ({ value: {} }))
vi.mock('@/platform/database', () => ({
  openDatabase: () => Promise.resolve({ run: () => Promise.resolve([row.value]) }),
}))

beforeEach(() => setStorage('APPDBINITv2', `v${appVersion.name}`))

test.each([
  ['stored an hour ago for two hours', -HOUR, HOUR, true],
  ['stored two hours ago for one hour', -2 * HOUR, -HOUR, false],
  ['stored while the phone’s clock was two days ahead', 48 * HOUR, 49 * HOUR, false],
])('a response that was %s', async (_, stime, expire, isGood) => {
  const time = timeStamp()
  const ver = `v${appVersion.name}`
  row.value = { ojson: '{"code":0}', stime: time + stime, expire: time + expire, ver }
  expect(await cache.get('home')).toEqual(isGood ? { code: 0 } : null)
})
