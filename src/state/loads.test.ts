import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { BUSY, loadQuietly, NO_ACCESS, setToken, write, type ApiReply } from '@/libs/core'
import { fakeService, later, type Sent } from '@/testing'
import { defineModule, type PagingArgs } from './defineModule'

vi.mock('@/platform/pages', () => ({ replacePage: vi.fn(), topPage: {}, livePages: [] }))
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
        onReply: ({ total }: { total: number }) => (this.total = total),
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

test('a first page replaces the rows, a further one is appended, and the end is detected', async () => {
  const sent = fakeService({
    '/list': ({ body }: Sent) => ({
      code: 0,
      list: rows(Number(body.offset), body.offset ? 3 : 20),
    }),
  })
  const shop = useShopSrv()
  expect(await shop.loadList({})).toBe(20)
  expect(shop.paging('list')).toMatchObject({ loaded: true, ended: false })
  // Reaching the end twice loads only one page.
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
  ['id', rows],
  ['idstr', (...args: [number, number?]) => rows(...args).map(({ id }) => ({ idstr: `s${id}` }))],
])('rows posted between two pages cause no duplicates: %s', async (_, things) => {
  let posted = 0
  fakeService({
    '/list': ({ body }: Sent) => ({ code: 0, list: things(Number(body.offset) - posted) }),
  })
  const shop = useShopSrv()
  await shop.loadList({})
  posted = 3
  await shop.loadList({ ismore: 1 })
  expect(shop.list).toEqual(things(0, 37))
  // The list already has all rows of the next page.
  posted = 20
  await shop.loadList({ ismore: 1 })
  await shop.loadList({ ismore: 1 })
  expect(shop.list).toEqual(things(0, 57))
})

/** Responds with the requested part of a list, but with at most `most` rows. */
const inPages = (list: object[], most: number) =>
  fakeService({
    '/list': ({ body }: Sent) => {
      const offset = Number(body.offset)
      return { code: 0, list: list.slice(offset, offset + Math.min(most, Number(body.limit))) }
    },
  })

test.each([
  ['pages of 10', rows(0, 34), 10, [20, 30, 34]],
  ['a list that ends with a full page', rows(0, 30), 10, [20, 30, 30]],
  ['rows without an id', rows(0, 29).map(({ id }) => ({ name: id })), 8, [24, 29]],
  ['no rows', [], 10, [0]],
])('the service decides the length of a page: %s', async (_, list, most, lengths) => {
  inPages(list, most)
  const shop = useShopSrv()
  const seen = []
  do {
    await shop.loadList({ ismore: seen.length > 0 })
    seen.push(shop.list.length)
  } while (!shop.paging('list').ended)
  expect(seen).toEqual(lengths)
  expect(shop.list).toEqual(list)
})

test('a list that was loaded without a limit still continues after a page', async () => {
  const list = rows(0, 45)
  fakeService({
    '/list': ({ body }: Sent) => {
      const offset = Number(body.offset)
      return { code: 0, list: Number(body.limit) < 0 ? list : list.slice(offset, offset + 20) }
    },
  })
  const shop = useShopSrv()
  await shop.loadList({ limit: -1 })
  await shop.loadList({ limit: 30 })
  expect(shop.list).toHaveLength(40)
})

test('a list without pages arrives completely, also if a reload asks for its visible rows', async () => {
  const list = rows(0, 21)
  fakeService({
    '/list': ({ body }: Sent) => ({ code: 0, list: list.slice(0, body.limit as number) }),
  })
  const shop = useShopSrv()
  for (const args of [{}, { limit: 20 }]) {
    await shop.loadRows('list', '/list', args, { onePage: true })
    expect(shop.list).toEqual(list)
  }
})

test('a reload replaces all visible rows in one step', async () => {
  const sent = inPages(rows(0, 34), 10)
  const shop = useShopSrv()
  await shop.loadList({})
  await shop.loadList({ ismore: true })
  const lengths = new Set<number>()
  const stop = watch(
    () => shop.list.length,
    (length) => lengths.add(length),
    { flush: 'sync' },
  )
  await shop.loadList({ limit: 30 })
  stop()
  expect(sent).toHaveLength(6)
  expect([...lengths, shop.list.length]).toEqual([30])
  expect(shop.paging('list').ended).toBe(false)
})

test.each([
  ['with ids', rows(0, 45)],
  ['without ids', rows(0, 45).map(({ id }) => ({ name: id }))],
])('loading ends if the service sends all rows each time: %s', async (_, list) => {
  const sent = fakeService({ '/list': { code: 0, list } })
  const shop = useShopSrv()
  await shop.loadList({})
  for (let asked = 1; !shop.paging('list').ended && asked < 9; asked++) {
    await shop.loadList({ ismore: true })
  }
  expect(shop.list).toEqual(list)
  expect(sent).toHaveLength(3)
})

test('the newest filter wins, whatever the order of the responses', async () => {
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

test.each([
  ['the rest of the first page', 0, { limit: 25 }],
  ['the rest of a reload', 20, { limit: 25 }],
  ['a further page', 20, { ismore: 1 }],
])('a row that is removed during the request for %s stays away', async (_, held, args) => {
  let kept = rows(0, 25)
  const slow = later()
  const sent = fakeService({
    '/list': async ({ body }: Sent) => {
      const offset = Number(body.offset)
      const list = kept.slice(offset, offset + 20)
      if (offset) await slow.reply()
      return { code: 0, list }
    },
    '/remove': () => {
      kept = kept.slice(1)
      return { code: 0 }
    },
  })
  const shop = useShopSrv()
  if (held) await shop.loadList({})
  const load = shop.loadList(args)
  await vi.waitFor(() => expect(sent.at(-1)!.body.offset).toBe(20))
  await write('/remove')
  shop.list = shop.list.filter(({ id }) => id > 0)
  slow.answer({})
  await load
  expect(shop.list).toEqual(rows(1, 24))
})

test('a list arrives although the user writes all the time', async () => {
  let requests = 0
  fakeService({
    '/list': async ({ body }: Sent) => {
      if (++requests < 50) await write('/like', { requests })
      return { code: 0, list: rows(Number(body.offset), 10) }
    },
    '/like': { code: 0 },
  })
  const shop = useShopSrv()
  await shop.loadList({})
  await shop.loadList({ limit: 40 })
  expect(shop.list).toEqual(rows(0, 40))
  expect(requests).toBeLessThan(20)
})

test('a failed request does not keep the rows of another filter', async () => {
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

test.each([
  [new Response('', { status: 502 }), 5, undefined],
  [{ code: 1, msg: '服务器忙' }, 5, '服务器忙'],
  [{ code: NO_ACCESS, msg: '您暂无权限' }, 0, '您暂无权限'],
])(
  'a failed reload keeps the rows that the user may see, case %#',
  async (failure, left, refusal) => {
    let answer: object = { code: 0, list: rows(0, 5) }
    fakeService({ '/list': () => answer })
    const shop = useShopSrv()
    const load = () => shop.loadList({ limit: 5 })
    await load()
    answer = failure
    expect(await load()).toBe(false)
    expect(shop.list).toHaveLength(left)
    expect(shop.paging('list')).toMatchObject({ failed: true, refusal })
  },
)

test('a record stays while it reloads and after a failure, but another one never shows it', async () => {
  const answers = [{ code: 0, detail: { id: 1 } }, { code: 1 }, { code: 1 }]
  fakeService({ '/detail': () => answers.shift()! })
  const shop = useShopSrv()
  const load = (id: number) => shop.loadRecord('detail', '/detail', { id })
  await load(1)
  expect(await load(1)).toBe(false)
  expect(shop.detail).toEqual({ id: 1 })
  const other = load(2)
  expect(shop.detail).toBeNull()
  await other
  expect(shop.detail).toBeNull()
})

test('a refusal is shown once: by the screen that handles it, otherwise as a toast', async () => {
  fakeService({ '/list': { code: 7, msg: '您暂无权限' } })
  const load = () => useShopSrv().loadRows('list', '/list', {}, { fail: BUSY })
  expect(await loadQuietly(load)).toEqual({ found: false, refusal: '您暂无权限' })
  expect(showText).not.toHaveBeenCalled()
  await load()
  expect(showText).toHaveBeenCalledExactlyOnceWith('您暂无权限', expect.anything())
})

test('a public list reports the expired session, not a network error', async () => {
  fakeService({ '/list': { code: 99999, msg: '登录已失效' } })
  setToken('a token')
  expect(await useShopSrv().loadRows('list', '/list', {}, { fail: BUSY })).toBe(false)
  await vi.waitFor(() => expect(showText).toHaveBeenCalled())
  expect(showText).toHaveBeenCalledExactlyOnceWith('登录已失效', expect.anything())
})

test('only the record of the newest request is kept', async () => {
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
])('the next user sees only their own rows if the previous one %s', async (_, tokens) => {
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
