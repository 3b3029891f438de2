import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { setToken } from '@/libs/core'
import { fakeService } from '@/testing'
import type { OwnedCard, PlazaAct } from './squareRecord'
import { useSquareSrv } from './squareSrv'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
const { showText } = await import('@/platform/notice')

beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
  setToken(null)
})

const ids = (count: number) => Array.from({ length: count }, (_, id) => ({ id }))

test('the response for the home page changes only the keys of the home page', async () => {
  const config = { shakeCoins: 5, ostype: {}, ustype: {} }
  fakeService({
    '/square/index/main': { code: 0, config, nsize: 12, acts: null, vcards: null, setCard: ids(1) },
  })
  const square = useSquareSrv()
  expect(await square.loadIndex()).toBe(true)
  expect(square).toMatchObject({ config, nsize: 12, acts: [], vcards: [], setCard: null })
})

test('a configuration without names has empty tables', async () => {
  fakeService({ '/square/index/main': { code: 0, config: { shakeCoins: 5, ustype: null } } })
  const square = useSquareSrv()
  expect(await square.needConfig()).toBe(true)
  expect(square.config).toEqual({ shakeCoins: 5, ostype: {}, ustype: {} })
})

test('a welfare pool keeps six items and does not change the list', async () => {
  fakeService({ '/square/index/listCash': { code: 0, cashs: ids(20) } })
  const square = useSquareSrv()
  expect(await square.loadCashs({ station: true, starid: 1 })).toBe(true)
  expect(square.cashs6).toEqual(ids(6))
  expect(square.cashs).toEqual([])
})

test.each([
  ['{"thumbs":["/a.png"]}', { thumbs: ['/a.png'] }],
  ['{"thumbs":', {}],
  ['', {}],
])('attachments of an item are parsed from text: %s', async (attchs, read) => {
  fakeService({ '/square/index/cashDetail': { code: 0, datas: { id: 1, attchs } } })
  const square = useSquareSrv()
  await square.loadCashDetail({ id: 1 })
  expect(square.cashDetail!.attchs).toEqual(read)
})

test('an empty record stands for an item that does not exist', async () => {
  fakeService({ '/square/index/cashDetail': { code: 0, datas: [] } })
  const square = useSquareSrv()
  expect(await square.loadCashDetail({ id: 1 })).toBe(false)
  expect(square.cashDetail).toBeNull()
})

test('only a successful draw counts, and only for the open activity', async () => {
  // Some services send a prize without its id.
  const prizes = [{ id: 3 }, { name: '林夏签名照' }]
  const won = prizes.map((goods) => ({ code: 0, goods }))
  const answers = [{ code: 0 }, ...won, { code: 1, msg: '活动已过期' }]
  fakeService({ '/square/acts/doLottery': () => answers.shift()! })
  const square = useSquareSrv()
  square.actsDetail = { id: 7, joins: 2 } as PlazaAct
  expect(await square.doLotteryGame({ id: 7 })).toEqual({})
  for (const goods of prizes) expect(await square.doLotteryGame({ id: 8 })).toEqual({ goods })
  expect(await square.doLotteryGame({ id: 7 })).toBe(false)
  expect(square.actsDetail.joins).toBe(3)
})

test.each([undefined, null, [], {}, { id: 0, name: '' }, { id: 0, name: '谢谢参与' }])(
  'a game without a prize returns none, also if the service sends %o',
  async (goods) => {
    const reply = { code: 0, goods }
    fakeService({ '/square/index/doShake': reply, '/square/acts/doLottery': reply })
    const square = useSquareSrv()
    expect(await square.doShakeGame()).toEqual({ goods: undefined })
    expect(await square.doLotteryGame({ id: 7 })).toEqual({ goods: undefined })
  },
)

const lost = () => new Response('', { status: 502 })

test.each([
  ['never arrived', { code: 0, paiedCoins: 60 }, false, ['网络出现了波动,请重试']],
  ['was accepted', { code: 0, paiedCoins: 90 }, true, []],
  ['may have been accepted', lost, false, ['未收到出价结果，请先查看已付Kiv币']],
])('a bid without a response %s', async (_, terms, done, said) => {
  fakeService({ '/square/acts/doAuction': lost, '/square/acts/minPrice': terms })
  const square = useSquareSrv()
  square.auctionPrice = { coins: 10, paiedCoins: 60 }
  expect(await square.doAuctionGame({ id: 7, coins: 30 })).toBe(done)
  expect(vi.mocked(showText).mock.calls.map(([text]) => text)).toEqual(said)
})

test('the next user sees no cards of the previous one', () => {
  const square = useSquareSrv()
  const card = { id: 1 } as OwnedCard
  square.initSet({ vcards: [card], setCard: card })
  setToken(null)
  expect(square).toMatchObject({ vcards: [], setCard: null })
})

test('a used or expired card is deselected, but not if the cards fail to load', async () => {
  let cards: object[] | undefined
  fakeService({
    '/square/mine/vcards': ({ body }) => {
      const offset = Number(body.offset)
      return cards ? { code: 0, mcards: cards.slice(offset, offset + 2) } : { code: 1 }
    },
  })
  const square = useSquareSrv()
  const left = []
  for (cards of [ids(3), undefined, ids(2), [{ id: 2, expire: 1 }]]) {
    square.initSet({ setCard: { id: 2 } as OwnedCard })
    await square.checkCard(7)
    left.push(square.setCard?.id)
  }
  expect(left).toEqual([2, 2, undefined, undefined])
})
