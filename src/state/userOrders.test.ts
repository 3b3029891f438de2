import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService, later, type Sent } from '@/testing'
import { useUserSrv } from './userSrv'

vi.mock('@/platform/pages', () => ({ replacePage: vi.fn() }))

/** A service with so many recent and archived orders. */
function orders(recent: number, archived: number) {
  const rows = Array.from({ length: recent + archived }, (_, id) => ({
    id,
    issegs: id < recent ? 0 : 1,
  }))
  return ({ body }: Sent) => {
    const part = rows.filter(({ issegs }) => issegs === body.issegs)
    const start = Number(body.start)
    return { code: 0, list: part.slice(start, start + 20) }
  }
}
const all = { query: '', status: -1, optype: '0' }
const ids = (count: number) => Array.from({ length: count }, (_, id) => id)

beforeEach(() => void setActivePinia(createPinia()))

test.each([
  [5, 25, [25, 30]],
  [0, 3, [3]],
  [20, 0, [20, 20]],
  [23, 41, [20, 43, 63, 64]],
])(
  '%i recent orders and %i archived ones come in order, each once',
  async (recent, old, counts) => {
    fakeService({ '/user/order': orders(recent, old) })
    const srv = useUserSrv()
    const seen = []
    do {
      await srv.loadOrder({ ...all, ismore: seen.length > 0 })
      seen.push(srv.orders.length)
    } while (!srv.paging('orders').ended)
    expect(seen).toEqual(counts)
    expect(srv.orders.map(({ id }) => id)).toEqual(ids(recent + old))
  },
)

test('a page after a deleted order begins where the rows end', async () => {
  fakeService({ '/user/order': orders(0, 30) })
  const srv = useUserSrv()
  await srv.loadOrder(all)
  fakeService({
    '/user/order': ({ body }: Sent) => ({
      code: 0,
      list: ids(30)
        .slice(1)
        .slice(Number(body.start))
        .map((id) => ({ id, issegs: 1 })),
    }),
  })
  srv.doDeleteOrder({ id: 0 })
  await srv.loadOrder({ ...all, ismore: true })
  expect(srv.orders.map(({ id }) => id)).toEqual(ids(30).slice(1))
})

test('a filter that fails shows none of the last one, and does not go on to its archive', async () => {
  fakeService({ '/user/order': orders(3, 3) })
  const srv = useUserSrv()
  await srv.loadOrder(all)
  const sent = fakeService({ '/user/order': { code: 1 } })
  expect(await srv.loadOrder({ ...all, optype: '8' })).toBe(false)
  expect(srv.orders).toEqual([])
  expect(sent).toHaveLength(1)
})

test('the newest filter wins, at whatever point the last one was', async () => {
  const slow = later<object>()
  fakeService({
    '/user/order': ({ body }: Sent) =>
      body.optype === '5'
        ? body.issegs
          ? slow.reply()
          : { code: 0, list: [{ id: 1, issegs: 0 }] }
        : { code: 0, list: body.issegs ? [] : [{ id: 2, issegs: 0 }] },
  })
  const srv = useUserSrv()
  const first = srv.loadOrder({ ...all, optype: '5' })
  await vi.waitFor(() => expect(srv.orders).toHaveLength(1))
  await srv.loadOrder(all)
  slow.answer({ code: 0, list: [{ id: 3, issegs: 1 }] })
  await first
  expect(srv.orders).toMatchObject([{ id: 2 }])
})
