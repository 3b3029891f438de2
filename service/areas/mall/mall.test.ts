import { beforeEach, expect, test } from 'vitest'
import type { MallDetail } from '@/areas/mall/mallRecord'
import { CLOSED, PAID, REFUNDED } from '@/areas/order/orderRecord'
import { handlers, type Call } from '../../core/area'
import { catchUp } from '../../core/clock'
import { db, resetRecords } from '../../core/db'
import { endOrder, findOrders, redeem } from '../order/orders'
import '../order/afterSales'
import './handlers'

beforeEach(resetRecords)

const [LIMITED, LAST_ONES] = [103, 104]
const [FAN, FRIEND] = [
  { who: 0, address: 401 },
  { who: 1, address: 403 },
]

const call = <Reply = object>(path: string, body: object, who = 0) => {
  const me = db.users[who]!
  return handlers[`/mall/index${path}`]!({ body, me, user: me, origin: '' } as Call) as Reply
}

const build = (variant: number, nums: number, { who, address } = FAN) =>
  call<{ charge: string }>(
    '/build',
    {
      paytype: 6,
      channel: 'alipaygs',
      address: { id: address },
      items: [{ id: variant, goodsid: 1, nums }],
    },
    who,
  ).charge

const newest = () => findOrders(({ title }) => title === '向日葵徽章')
const stockOf = (variant: number) =>
  call<{ datas: MallDetail }>('/detail', { id: 1 }).datas.goods.find(({ id }) => id === variant)!
    .store

test.each([
  ['the last pieces', LAST_ONES, 3, FRIEND],
  ['the limit per user', LIMITED, 2, FAN],
])('an unpaid order is closed when another order uses up %s', (_, variant, nums, other) => {
  const [late, early] = [build(variant, nums), build(variant, nums, other)]
  expect(redeem(early)).toBe(true)
  catchUp()
  expect(newest().map(({ status }) => status)).toEqual([PAID, CLOSED])
  expect(redeem(late)).toBe(false)
  expect(() => build(variant, nums)).toThrow(/库存不足|每人限购2件/)
})

test('a paid order refuses a new address with higher freight', () => {
  redeem(build(LIMITED, 1))
  const [{ id } = {}] = newest()
  const me = db.users[0]!
  const move = (citykey: string) => {
    const place = { name: '小满', tel: '13800000001', citykey, city: '城关区', address: '1 号' }
    const ask = (path: string, body: object) => handlers[path]!({ body, me } as Call)
    const { data } = ask('/user/address/submit', place) as { data: object }
    return ask('/user/order/editaddress', { id, address: data })
  }
  expect(() => move('30')).toThrow('运费更高')
  move('11')
  expect(newest()[0]!.attchs).toContain('城关区')
})

test("a refund restores the stock and the buyer's limit", () => {
  const before = stockOf(LIMITED)
  redeem(build(LIMITED, 2))
  expect(stockOf(LIMITED)).toBe(before - 2)
  endOrder(newest()[0]!, REFUNDED)
  expect(stockOf(LIMITED)).toBe(before)
  redeem(build(LIMITED, 2))
  expect(newest()[0]!.status).toBe(PAID)
})
