import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService, later } from '@/testing'
import { cachedReply } from './cachedReply'
import { sleep } from './core'

const cache = vi.hoisted(() => ({ get: vi.fn(), set: vi.fn(), remove: vi.fn() }))
vi.mock('./cache', () => ({ cache }))
vi.mock('@/platform/pages', () => ({ openPage: vi.fn(), topPage: {} }))
const { openPage } = await import('@/platform/pages')

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
})

const [fromCache, fromService] = [
  { code: 0, from: 'cache' },
  { code: 0, from: 'service' },
]
const offline = () => Promise.reject(new TypeError('Failed to fetch'))

test.each([
  ['the cache answers at once', 0.09, fromCache, () => fromService, 'cache'],
  ['the service is faster', 0.5, fromCache, () => fromService, 'service'],
  ['the cache is faster', 0.5, fromCache, () => sleep(9), 'cache'],
  ['there is no network', 0.5, fromCache, offline, 'cache'],
  ['nothing is cached', 0, null, () => fromService, 'service'],
  ['there is neither', 0.5, null, offline, undefined],
])('the first response counts: %s', async (name, seconds, kept, answer, expected) => {
  const path = `/${name.replaceAll(' ', '')}`
  cache.get.mockImplementation(() => sleep(seconds).then(() => kept))
  fakeService({ [path]: answer })
  const found = cachedReply<{ from: string }>({ path, lifetime: 9 })
  await vi.advanceTimersByTimeAsync(2000)
  expect((await found)?.from).toBe(expected)
  // The user only has to know about the failure if there is no response at all.
  expect(openPage).toHaveBeenCalledTimes(expected ? 0 : 1)
})

test('a response that was requested before the data proved to be stale is not cached', async () => {
  const [before, after] = [later<object>(), later<object>()]
  const replies = [before.reply, after.reply]
  fakeService({ '/config': () => replies.shift()!() })
  cache.get.mockResolvedValue(null)
  const load = (skipCache: boolean) => cachedReply({ path: '/config', lifetime: 9, skipCache })
  const loads = [load(false)]
  await vi.advanceTimersByTimeAsync(0)
  loads.push(load(true))
  await vi.advanceTimersByTimeAsync(0)
  after.answer({ code: 0, fee: 2 })
  await loads[1]
  before.answer({ code: 0, fee: 1 })
  await loads[0]
  expect(cache.set.mock.calls.map(([, reply]) => reply)).toMatchObject([{ fee: 2 }])
})

test('a database that never answers does not prevent a reload', async () => {
  let fee = 0
  fakeService({ '/fees': () => ({ code: 0, fee: ++fee }) })
  cache.get.mockResolvedValue(null)
  cache.set.mockReturnValueOnce(new Promise(() => {}))
  const load = () => cachedReply<{ fee: number }>({ path: '/fees', lifetime: 9 })
  await load()
  expect(await load()).toMatchObject({ fee: 2 })
})
