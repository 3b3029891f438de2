import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService, later } from '@/testing'
import { cachedReply } from './cachedReply'

const cache = vi.hoisted(() => ({ get: vi.fn(), set: vi.fn(), remove: vi.fn() }))
vi.mock('./cache', () => ({ cache }))
vi.mock('@/platform/pages', () => ({ openPage: vi.fn(), topPage: {} }))
const { openPage } = await import('@/platform/pages')

beforeEach(() => vi.clearAllMocks())

const [fromCache, fromService] = [
  { code: 0, from: 'cache' },
  { code: 0, from: 'service' },
]
const offline = () => Promise.reject(new TypeError('Failed to fetch'))

test.each([
  ['there is a cached one', () => Promise.resolve(fromCache), () => fromService, 'cache'],
  ['there is no network', () => Promise.resolve(fromCache), offline, 'cache'],
  ['nothing is cached', () => Promise.resolve(null), () => fromService, 'service'],
  ['the database fails', () => Promise.reject(new Error()), () => fromService, 'service'],
  ['there is neither', () => Promise.resolve(null), offline, undefined],
])('the response comes from the cache or the service: %s', async (name, kept, answer, expected) => {
  vi.useFakeTimers()
  const path = `/${name.replaceAll(' ', '')}`
  cache.get.mockImplementation(kept)
  fakeService({ [path]: answer })
  expect((await cachedReply<{ from: string }>({ path, lifetime: 9 }))?.from).toBe(expected)
  // The user only has to know about the failure if there is no response at all.
  vi.runAllTimers()
  expect(openPage).toHaveBeenCalledTimes(expected ? 0 : 1)
  vi.useRealTimers()
})

test('a response that was requested before the data proved to be stale is not cached', async () => {
  const [before, after] = [later<object>(), later<object>()]
  const replies = [before.reply, after.reply]
  const sent = fakeService({ '/config': () => replies.shift()!() })
  cache.get.mockResolvedValue(null)
  const load = (skipCache: boolean) => cachedReply({ path: '/config', lifetime: 9, skipCache })
  const loads = [load(false)]
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  loads.push(load(true))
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
