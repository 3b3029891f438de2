import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { IN_REVIEW } from '@/areas/order/orderRecord'
import { fakeService, type Sent } from '@/testing'
import { useIdolsSrv } from './idolsSrv'
import { GOODS, PRIVATE } from './projectRecord'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
const { showText } = await import('@/platform/notice')

beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
})

test('a filter of the list does not change the latest three projects of a station', async () => {
  let list = [1, 2, 3, 4].map((id) => ({ id }))
  fakeService({ '/idols/mine/main': () => ({ code: 0, list }) })
  const idolsSrv = useIdolsSrv()
  await idolsSrv.loadMines({ sid: 801, status: 0, query: '' })
  list = [{ id: 9 }]
  await idolsSrv.loadMines({ sid: 801, status: 2 })
  expect(idolsSrv.mines).toEqual(list)
  expect(idolsSrv.mines3.map(({ id }) => id)).toEqual([1, 2, 3])
})

test.each([
  [{ code: PRIVATE, msg: '请输入验证码' }, PRIVATE, undefined],
  [{ code: 1, msg: '活动不存在' }, false, '活动不存在'],
  [{ code: 0, datas: { id: 7, goods: null } }, { id: 7, goods: [] }, undefined],
  [
    { code: 0, datas: { id: 7, ostype: 9, amount: null, postage: null } },
    { ostype: GOODS, amount: 0, postage: 0 },
    undefined,
  ],
])('loading a project with the response %o', async (reply, found, said) => {
  fakeService({ '/idols/detail': reply })
  const project = await useIdolsSrv().loadDetail({ id: 7 })
  if (typeof found === 'object') expect(project).toMatchObject(found)
  else expect(project).toBe(found)
  expect(vi.mocked(showText).mock.calls[0]?.[0]).toBe(said)
})

test('a ranking has no own row for a user who does not support the project', async () => {
  const mine = { userid: 0, nick: '', avatar: '', money: 0, rank: 0, yyaid: 7 }
  fakeService({ '/idols/join/rank': { code: 0, list: null, stime: 1767196800, juser: 0, mine } })
  const ranking = await useIdolsSrv().loadRanks({ id: 7, iscoopen: 0 })
  expect(ranking).toMatchObject({ list: [], mine: undefined })
})

test.each([0, 1])('the best supporter comes first if ranks are counted from %d', async (rank) => {
  const mine = { userid: 5, rank, yyaid: 7 }
  const list = [{ userid: 5 }, { userid: 6 }]
  fakeService({ '/idols/join/rank': { code: 0, list, stime: 1767196800, juser: 2, mine } })
  const ranking = await useIdolsSrv().loadRanks({ id: 7, iscoopen: 0 })
  expect(ranking?.mine?.rank).toBe(1)
})

test('a certificate opens after its supporter has deleted their account', async () => {
  fakeService({ '/idols/join/certify': { code: 0, order: { id: 7, user: null } } })
  expect(await useIdolsSrv().loadJoinCertify({ s: '7;5' })).toEqual({ id: 7, user: {} })
})

test('orders that the user selects or deselects while a long list reloads stay so', async () => {
  const all = Array.from({ length: 150 }, (_, index) => ({ id: index + 1, status: IN_REVIEW }))
  const idolsSrv = useIdolsSrv()
  let select = () => {}
  fakeService({
    '/idols/refund/orders': ({ body }: Sent) => {
      const offset = Number(body.offset)
      // The first response has arrived, and the second one is on its way.
      if (offset) select()
      return { code: 0, list: all.slice(offset, offset + Math.min(Number(body.limit), 100)) }
    },
  })
  await idolsSrv.loadOrders({ id: 7, limit: 150 })
  idolsSrv.orderCheck({ id: 1 })
  select = () => [1, 2].forEach((id) => idolsSrv.orderCheck({ id }))
  await idolsSrv.loadOrders({ id: 7, limit: 150 })
  const selected = idolsSrv.orders.filter(({ ischecked }) => ischecked)
  expect(selected.map(({ id }) => id)).toEqual([2])
})

test.each([[null], [[]], [{ score: null, olevel: null }], [{ score: '' }]])(
  'a station whose score arrives as %o has 0 points',
  async (stats) => {
    fakeService({ '/idols/sitelevel/stats': { code: 0, stats } })
    const score = await useIdolsSrv().loadStationLevel({ sid: 1 })
    expect(score).toMatchObject({ score: 0, oscore: 0, olevel: '', stime: 0, attchs: {} })
  },
)
