import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/testing'
import { Storage } from './config'
import { apVersion, bootStrap, gpVersion } from './versions'

vi.mock('@/platform/push', () => ({ onPushTap: vi.fn(), pushProviders: () => Promise.resolve([]) }))

beforeEach(() => localStorage.clear())

test('a phone without push service reports itself all the same', async () => {
  const sent = fakeService({ '/tools/bootStrap': { code: 0, vitem: { version: 373 } } })
  expect(await bootStrap()).toEqual({ version: 373 })
  expect(sent[0]!.body).toMatchObject({ appCode: 'zelvo', pushid: '', version: 372 })
})

test('a report that fails leaves no version from an earlier start, but where to fetch one', async () => {
  const url = 'https://zelvo.example/app.apk'
  let reply: object = { code: 0, vitem: { version: 373 }, nver: { version: 373, url } }
  fakeService({ '/tools/bootStrap': () => reply })
  await bootStrap()
  expect(gpVersion()).toEqual({ version: 373, url })
  reply = { code: 5 }
  expect(await bootStrap()).toBeNull()
  expect(apVersion()).toBeUndefined()
  expect(gpVersion()).toMatchObject({ url })
  expect(localStorage.getItem(Storage.onCliPushID)).toBe('""')
})
