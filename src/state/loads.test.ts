import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { BUSY, hear, setToken, type ApiReply } from '@/libs/core'
import { fakeService, later, type Sent } from '@/testing'
import { defineModule, type PagingArgs } from './defineModule'

vi.mock('@/platform/pages', () => ({ replacePage: vi.fn(), topPage: {} }))
vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
const { showText } = await import('@/platform/notice')

interface Row {
  id: number
}

const useShopSrv = defineModule(
  'shopSrv',
  () => ({ list: [] as Row[], total: 0, mine: [] as Row[], detail: null as Row | null }),
  {
    loadList(args: PagingArgs & { kind?: string }) {
      return this.loadRows('list', '/list', args, {
        also: ({ total }: { total: number }) => (this.total = total),
      })
    },
  },
  { shared: ['list'] },
)

const rows = (from: number, count = 20): Row[] =>
  Array.from({ length: count }, (_, index) => ({ id: from + index }))

beforeEach(() => {
  vi.mocked(showText).mockClear()
  setActivePinia(createPinia())
  setToken(null)
})

test('a first page replaces, a further one is appended, and the end is known', async () => {
  const sent = fakeService({
    '/list': ({ body }: Sent) => ({
      code: 0,
      list: rows(Number(body.offset), body.offset ? 3 : 20),
    }),
  })
  const shop = useShopSrv()
  expect(await shop.loadList({})).toBe(20)
  expect(shop.paging('list')).toMatchObject({ loaded: true, ended: false })
  // Reaching the end twice loads one page.
  expect(await Promise.all([shop.loadList({ ismore: 1 }), shop.loadList({ ismore: 1 })])).toEqual([
    3,
    false,
  ])
  expect(shop.list).toEqual(rows(0, 23))
  expect(shop.paging('list').ended).toBe(true)
  expect(sent).toHaveLength(2)
  await shop.loadList({})
  expect(shop.list).toHaveLength(20)
})

test.each([
  ['a number', rows],
  ['a text', (...args: [number, number?]) => rows(...args).map(({ id }) => ({ idstr: `s${id}` }))],
])('what others post meanwhile shows no row twice that is known by %s', async (_, things) => {
  let posted = 0
  fakeService({
    '/list': ({ body }: Sent) => ({ code: 0, list: things(Number(body.offset) - posted) }),
  })
  const shop = useShopSrv()
  await shop.loadList({})
  posted = 3
  await shop.loadList({ ismore: 1 })
  expect(shop.list).toEqual(things(0, 37))
  // All of the next page is there already.
  posted = 20
  await shop.loadList({ ismore: 1 })
  await shop.loadList({ ismore: 1 })
  expect(shop.list).toEqual(things(0, 57))
})

test('the newest filter wins, whatever comes first', async () => {
  const slow = later<ApiReply & { list: Row[]; total: number }>()
  fakeService({
    '/list': ({ body }: Sent) =>
      body.kind === 'old' ? slow.reply() : { code: 0, list: rows(100, 2), total: 2 },
  })
  const shop = useShopSrv()
  const old = shop.loadList({ kind: 'old' })
  await shop.loadList({ kind: 'new' })
  slow.answer({ code: 0, list: rows(0), total: 20 })
  expect(await old).toBe(false)
  expect(shop.list).toEqual(rows(100, 2))
  expect(shop.total).toBe(2)
  expect(shop.paging('list').loading).toBe(false)
})

test('rows of another filter never pass for the answer that failed', async () => {
  fakeService({
    '/list': ({ body }: Sent) =>
      body.kind === 'broken' ? { code: 1 } : { code: 0, list: rows(0, 5) },
  })
  const shop = useShopSrv()
  await shop.loadList({ kind: 'good' })
  await shop.loadList({ kind: 'broken' })
  expect(shop.list).toEqual([])
  expect(shop.paging('list')).toMatchObject({ failed: true, loaded: false })
})

test('rows that the service refuses go, with its reason; those that it does not answer for stay', async () => {
  const answers = [{ code: 0, list: rows(0, 5) }, new Response('', { status: 502 })]
  fakeService({ '/list': () => answers.shift() ?? { code: 7, msg: '您暂无权限' } })
  const shop = useShopSrv()
  await shop.loadList({})
  await shop.loadList({})
  expect(shop.list).toHaveLength(5)
  expect(shop.paging('list')).toMatchObject({ failed: true, refusal: undefined })
  await shop.loadList({})
  expect(shop.list).toEqual([])
  expect(shop.paging('list')).toMatchObject({ failed: true, refusal: '您暂无权限' })
})

test('a refusal is told once: by the screen that hears of it, else in a text over the page', async () => {
  fakeService({ '/list': { code: 7, msg: '您暂无权限' } })
  const load = () => useShopSrv().loadRows('list', '/list', {}, { fail: BUSY })
  expect(await hear(load)).toEqual({ found: false, refusal: '您暂无权限' })
  expect(showText).not.toHaveBeenCalled()
  await load()
  expect(showText).toHaveBeenCalledExactlyOnceWith('您暂无权限', expect.anything())
})

test('a list that everybody sees does not speak of the network to who has just been signed out', async () => {
  fakeService({ '/list': { code: 99999, msg: '登录已失效' } })
  setToken('a token')
  expect(await useShopSrv().loadRows('list', '/list', {}, { fail: BUSY })).toBe(false)
  await vi.waitFor(() => expect(showText).toHaveBeenCalled())
  expect(showText).toHaveBeenCalledExactlyOnceWith('登录已失效', expect.anything())
})

test('only the record asked for last stays', async () => {
  const slow = later<ApiReply & { detail: Row }>()
  fakeService({
    '/detail': ({ body }: Sent) =>
      body.id === 1 ? slow.reply() : { code: 0, detail: { id: body.id } },
  })
  const shop = useShopSrv()
  shop.detail = { id: 9 }
  const first = shop.loadRecord('detail', '/detail', { id: 1 })
  expect(shop.detail).toBeNull()
  expect(await shop.loadRecord('detail', '/detail', { id: 2 })).toBe(true)
  slow.answer({ code: 0, detail: { id: 1 } })
  expect(await first).toBe(false)
  expect(shop.detail).toEqual({ id: 2 })
})

test.each([
  ['signs out', [null, 'the second']],
  ['is still signed in', ['the second']],
])('the next user finds their own rows alone, when the last one %s', async (_, tokens) => {
  const [first, second] = [later<ApiReply>(), later<ApiReply>()]
  const answers = [first, second]
  fakeService({ '/mine': () => answers.shift()!.reply() })
  const shop = useShopSrv()
  setToken('the first')
  shop.mine = rows(0, 3)
  const late = shop.loadRows('mine', '/mine', {})
  tokens.forEach(setToken)
  expect(shop.mine).toEqual([])

  const own = shop.loadRows('mine', '/mine', {})
  first.answer({ code: 0, list: rows(0, 3) } as ApiReply)
  expect(await late).toBe(false)
  expect(shop.mine).toEqual([])
  second.answer({ code: 0, list: rows(7, 1) } as ApiReply)
  await own
  expect(shop.mine).toEqual(rows(7, 1))
})
