import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import type { OrderRecord } from '@/areas/order/orderRecord'
import { BUSY, setToken } from '@/libs/core'
import { fakeService, later, type Sent } from '@/testing'
import { pageValues, setPageValue } from '@/platform/storage'
import type { Address, JoinedStar, Station } from './userRecord'
import { useUserSrv } from './userSrv'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  setToken('a token')
})

const stars = (count: number) =>
  Array.from({ length: count }, (_, id) => ({ id, starid: id }) as JoinedStar)
const reply = (more: object = {}) => ({ code: 0, user: { id: 7, nickname: '小满' }, ...more })

test('an incomplete user record loads, with masked data and parsed attachments', async () => {
  const idnostr = '990101199003078515'
  fakeService({
    '/user/basicv2': reply({
      user: { id: 7, alipay: '13800000001', wallet: { last_coin: 5, attchs: '{broken' } },
      idcard: { userid: 7, idnostr, alipay: '' },
      station: { id: 1, attchs: '{"thumb":"/upfile/1.jpg"}' },
    }),
  })
  const userSrv = useUserSrv()
  await userSrv.loadUser()
  expect(userSrv.mine).toEqual({
    id: 7,
    avatar: '/static/image/null/DefaultAvatar.png',
    alipay: '1380****01',
    wallet: { last_coin: 5, attchs: {} },
  })
  expect(userSrv.idcard).toMatchObject({
    idnostr: '990101******078515',
    sidnostr: idnostr,
    email: '',
  })
  expect(userSrv.station!.attchs.thumb).toBe('/upfile/1.jpg')
  expect([userSrv.stars, userSrv.config.webims]).toEqual([[], 0])
})

test('another user finds nothing of the last one, even if the app was restarted during the sign-in', async () => {
  const userSrv = useUserSrv()
  const load = async (id: number) => {
    fakeService({ '/user/basicv2': reply({ user: { id } }) })
    await userSrv.loadUser()
    return [localStorage.getItem('dzChat'), localStorage.getItem('dzShopping'), pageValues(0)]
  }
  await load(7)
  localStorage.setItem('dzChat', '{}')
  localStorage.setItem('dzShopping', '[]')
  setPageValue(0, 'pay', 60)
  expect(await load(7)).toEqual(['{}', '[]', { pay: 60 }])
  expect(await load(8)).toEqual([null, null, {}])
})

test('simultaneous loads share a request, a later one sends its own', async () => {
  const sent = fakeService({ '/user/basicv2': reply() })
  const { loadUser } = useUserSrv()
  expect(await Promise.all([loadUser(), loadUser()])).toEqual([true, true])
  expect(sent).toHaveLength(1)
  await loadUser()
  expect(sent).toHaveLength(2)
})

test('a pending response does not undo a later change', async () => {
  const slow = later<object>()
  let email = ''
  let list = [{ id: 1 }]
  /** The response contains the data from the time of the request. */
  const held = (now: () => object) => () => {
    const reply = now()
    return slow.reply().then(() => reply)
  }
  fakeService({
    '/user/basicv2': held(() => reply({ user: { id: 7, email } })),
    '/user/address/lists': held(() => ({ code: 0, list })),
    '/user/address/delete': { code: 0 },
  })
  const userSrv = useUserSrv()
  const loads = [userSrv.loadUser(), userSrv.loadAddress({ limit: 30 })]
  email = 'new.fan@zelvo.example'
  list = []
  await userSrv.addressDelete({ id: 1 })
  slow.answer({})
  await Promise.all(loads)
  expect([userSrv.mine.email, userSrv.address]).toEqual([email, []])
})

test.each([
  [2, 2, 0],
  [1, 2, 1],
  [undefined, 2, 0],
])('the stored position %s of %i stars gives position %i', async (stored, count, index) => {
  if (stored !== undefined) localStorage.setItem('_midstar_', String(stored))
  fakeService({ '/user/basicv2': reply({ stars: stars(count) }) })
  await useUserSrv().loadUser()
  expect(useUserSrv().index).toBe(index)
})

test('the current star stays selected when the user leaves another one on another phone', async () => {
  const [first, second, third] = stars(3)
  const joined = [first, second, third]
  fakeService({ '/user/basicv2': () => reply({ stars: joined }) })
  const userSrv = useUserSrv()
  await userSrv.loadUser()
  userSrv.midStar({ idx: 1 })
  joined.shift()
  await userSrv.loadUser()
  expect(userSrv.stars![userSrv.index]).toEqual(second)
  expect(localStorage.getItem('_midstar_')).toBe('0')
})

test('the current star stays selected when its user signs in again, but not for another user', async () => {
  const userSrv = useUserSrv()
  const signIn = async (id: number) => {
    setToken(null)
    setToken(`the next token of ${id}`)
    fakeService({ '/user/basicv2': reply({ user: { id }, stars: stars(3) }) })
    await userSrv.loadUser()
    return userSrv.index
  }
  await signIn(7)
  userSrv.midStar({ idx: 2 })
  expect(await signIn(7)).toBe(2)
  expect(await signIn(8)).toBe(0)
})

const may = (...access: string[]) => ({ role: { userid: 1, role: 0, access, isfinance: 0 } })

test.each<[string, Partial<Station> | null, boolean]>([
  ['no station', null, true],
  ['the super administrator', { issuper: true }, true],
  ['a member who holds the right', may('F002'), true],
  ['a member who holds another', may('F001'), false],
  ['a member without rights', {}, false],
])('%s: may see the finances: %s', (_, station, allowed) => {
  useUserSrv().initSet({ station: station as Station | null })
  expect(useUserSrv().getMethod('F002')).toBe(allowed)
})

test.each<[string, Partial<Station> | null, boolean]>([
  ['the owner, whom the service has not marked', { userid: 7 }, true],
  ['another administrator', { userid: 8, issuper: false }, false],
  ['no station', null, false],
])('%s: heads the station: %s', (_, station, isHead) => {
  useUserSrv().initSet({ mine: { id: 7 }, station: station as Station | null })
  expect(useUserSrv().isHead()).toBe(isHead)
})

test('the next user of the phone sees no data of the previous one', async () => {
  const slow = later<object>()
  fakeService({ '/user/basicv2': slow.reply, '/user/address/submit': slow.reply })
  const userSrv = useUserSrv()
  userSrv.initSet({ config: { webims: 9 }, sitemsgs: [{ title: '发货了' }] as never, index: 0 })
  const late = [userSrv.loadUser(), userSrv.addressSubmit({ name: '小满' })]
  setToken(null)
  setToken('the next')
  slow.answer(reply({ data: { id: 1 }, idcard: { userid: 7 } }))
  await Promise.all(late)
  expect(userSrv).toMatchObject({ mine: {}, idcard: null, address: [], sitemsgs: [] })
  expect(userSrv.config.webims).toBe(0)
})

test.each([
  ['has loaded', { code: 0, list: [{ id: 1, isdefault: 1 }, { id: 9 }] }, undefined],
  ['is empty', { code: 0, list: [] }, '请添加收货地址'],
  ['fails to load', { code: 500 }, BUSY],
])('an order waits until the address book %s', async (_, book, missing) => {
  const slow = later<object>()
  fakeService({ '/user/address/lists': slow.reply })
  const userSrv = useUserSrv()
  // An address that was added before the others were loaded must not become the default.
  userSrv.initSet({ address: [{ id: 9 } as Address] })
  const asked = userSrv.needAddress()
  slow.answer(book)
  expect(await asked).toBe(missing)
  if (!missing) expect(userSrv.defaultAddress()?.id).toBe(1)
})

test('a refused order loses a chosen address that has been deleted', async () => {
  const book = [{ id: 1, isdefault: 1 }, { id: 2 }, { id: 3 }]
  fakeService({ '/user/address/lists': () => ({ code: 0, list: book }) })
  const userSrv = useUserSrv()
  await userSrv.needAddress()
  userSrv.pickAddress(userSrv.address[1]!)
  book.shift()
  await userSrv.recheckAddress()
  expect(userSrv.defaultAddress()?.id).toBe(2)
  book.shift()
  await userSrv.recheckAddress()
  expect(userSrv.defaultAddress()?.id).toBe(3)
})

test('an edited profile is sent whole, but without masked texts and the default avatar', async () => {
  const hidden = { phone: '138****0001', alipay: '13800000001' }
  const user = { id: 7, motto: '旧', birthday: null, ...hidden }
  const sent = fakeService({
    '/user/basicv2': { code: 0, user },
    '/user/editinfo': reply({ user: { alipay: '13800000001' } }),
  })
  const userSrv = useUserSrv()
  expect(await userSrv.editInfo({ motto: '新' })).toBe(true)
  const { body } = sent.at(-1)!
  expect(body).toMatchObject({ id: 7, motto: '新', avatar: '', birthday: '', email: '' })
  expect(body).not.toHaveProperty('phone')
  expect(body).not.toHaveProperty('alipay')
  expect(userSrv.mine).toMatchObject({ motto: '新', alipay: '1380****01' })
})

/** Simulates a service with the given numbers of recent and archived orders. */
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

test.each([
  [5, 25, [25, 30]],
  [0, 3, [3]],
  [20, 0, [20, 20]],
  [23, 41, [20, 23, 43, 63, 64]],
])(
  '%i recent and %i archived orders load in order, without duplicates',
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

test('the next page after a deleted order starts at the end of the loaded rows', async () => {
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
  srv.doDeleteOrder({ id: 0, issegs: 1 })
  await srv.loadOrder({ ...all, ismore: true })
  expect(srv.orders.map(({ id }) => id)).toEqual(ids(30).slice(1))
})

test('a changed or deleted order leaves the archived one with the same id alone', () => {
  const srv = useUserSrv()
  const [recent, archived] = [0, 1].map((issegs) => ({ id: 1, issegs, status: 0 }) as OrderRecord)
  srv.initSet({ orders: [recent!, archived!] })
  srv.setOrder({ ...recent!, status: 1 })
  expect(srv.orders).toEqual([{ ...recent, status: 1 }, archived])
  srv.doDeleteOrder(recent!)
  expect(srv.orders).toEqual([archived])
})

test('a failed filter shows no rows of the previous one, and does not continue with its archive', async () => {
  fakeService({ '/user/order': orders(3, 3) })
  const srv = useUserSrv()
  await srv.loadOrder(all)
  const sent = fakeService({ '/user/order': { code: 1 } })
  expect(await srv.loadOrder({ ...all, optype: '8' })).toBe(false)
  expect(srv.orders).toEqual([])
  expect(sent).toHaveLength(1)
})

test('the newest filter wins, even while the archive of the previous one is loading', async () => {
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
  // The user has already reached the end of the list, but the archive is still loading.
  expect(await srv.loadOrder({ ...all, optype: '5', ismore: true })).toBe(false)
  await srv.loadOrder(all)
  slow.answer({ code: 0, list: [{ id: 3, issegs: 1 }] })
  await first
  expect(srv.orders).toMatchObject([{ id: 2 }])
})

test('a month of the wallet has totals for income and expenses', async () => {
  const datas = [50, -20, -5.1, 0.2].map((amount) => ({ amount }))
  fakeService({
    '/skill/wallet/logger': {
      code: 0,
      list: [
        { symd: 202605, datas },
        { symd: '20260401', datas: [] },
      ],
    },
  })
  await useUserSrv().loadWalletLogger({ limit: 8 })
  expect(useUserSrv().logger).toMatchObject([
    { name: '2026年05月', income: 50.2, consume: 25.1 },
    { name: '2026年04月', income: 0, consume: 0 },
  ])
})

test('a check-in counts for its star and earns its coins', async () => {
  fakeService({ '/starv2/daily/sign': { code: 0, coins: '5', lxsigns: 0 } })
  const userSrv = useUserSrv()
  const wallet = { last_coin: 10, total_coin: 100, last_amount: 0, attchs: {} }
  userSrv.initSet({ mine: { id: 7, wallet }, stars: [{ ...stars(1)[0]!, signeds: 4 }] })
  await userSrv.loadSigned({ starid: 0, id: 0 })
  expect(userSrv.stars![0]).toMatchObject({ signeds: 5, lxsigns: 1 })
  expect(userSrv.mine.wallet).toMatchObject({ last_coin: 15, total_coin: 105 })
})

test('a new default address replaces the old one, and the address chosen for the order', async () => {
  fakeService({ '/user/address/submit': { code: 0, data: { id: 2, isdefault: 1 } } })
  const userSrv = useUserSrv()
  expect(userSrv.defaultAddress()).toBeNull()
  userSrv.initSet({ address: [{ id: 1, isdefault: 1 }] as never })
  userSrv.pickAddress(userSrv.address[0]!)
  await userSrv.addressSubmit({ name: '小满', isdefault: 1 })
  expect(userSrv.address.map(({ isdefault }) => isdefault)).toEqual([0, 1])
  expect(userSrv.defaultAddress()!.id).toBe(2)
})

test.each([
  [
    { skill: [{}], idols: [] },
    { skill: 1, idols: 0 },
  ],
  [{ skill: [], idols: [] }, 0],
])('a search with the results %j returns the counts %j', async (list, counts) => {
  fakeService({ '/gsearch': { code: 0, list } })
  expect(await useUserSrv().loadGSearch({ query: '林夏' })).toEqual(counts)
})

test('the platform numbers of WeChat form one linked account', async () => {
  const list = [
    { platform: 4, attachs: { nickname: '旧' } },
    { platform: 3, attachs: { nickname: '新' } },
  ]
  fakeService({ '/user/index/nsnlink': { code: 0, list } })
  await useUserSrv().getSnsLink()
  expect(useUserSrv().snslink).toEqual({ 3: { nickname: '新' } })
})
