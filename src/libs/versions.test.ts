import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/testing'
import { Storage } from './config'
import { apVersion, bootStrap, gpVersion } from './versions'

vi.mock('@/platform/push', () => ({ onPushTap: vi.fn(), pushProviders: vi.fn(async () => []) }))
vi.mock('@/platform/pages', () => ({ openPage: vi.fn(), topPage: {}, livePages: [] }))
const { openPage } = await import('@/platform/pages')
const { pushProviders } = await import('@/platform/push')

beforeEach(() => localStorage.clear())

test.each([
  ['without a push service', async () => []],
  ['whose push service does not respond', () => new Promise<never>(() => {})],
])('a phone %s still reports the start of the app', async (_, providers) => {
  vi.useFakeTimers()
  vi.mocked(pushProviders).mockImplementationOnce(providers)
  const sent = fakeService({ '/tools/bootStrap': { code: 0, vitem: { version: 373 } } })
  const report = bootStrap()
  await vi.advanceTimersByTimeAsync(5000)
  expect(await report).toEqual({ version: 373 })
  expect(sent[0]!.body).toMatchObject({ appCode: 'zelvo', pushid: '', version: 372 })
  vi.useRealTimers()
})

test('a failed report clears the old version, but keeps the download address', async () => {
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

test('a report without a response opens no failure page', async () => {
  vi.useFakeTimers()
  fakeService({})
  expect(await bootStrap()).toBeNull()
  vi.advanceTimersByTime(1000)
  expect(openPage).not.toHaveBeenCalled()
  vi.useRealTimers()
})
