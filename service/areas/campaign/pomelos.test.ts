/*
 * Follows pomelos from purchase to parcel, with two fans who buy alone or in groups. `order`
 * builds an unpaid order, `buy` also pays it, and `group`, `star` and `farm` read the derived
 * state back. Time matters to groups, so the tests move a clock of their own instead of waiting.
 */
import { beforeEach, expect, test } from 'vitest'
import {
  DONE,
  FAILED,
  OPEN,
  type FarmConfig,
  type FarmStar,
  type FarmTotals,
  type GroupDetail,
  type Shipment,
} from '@/areas/campaign/farmRecord'
import { PAID, REFUNDED } from '@/areas/order/orderRecord'
import { HOUR } from '@/libs/core/dates'
import { handlers, type Call } from '../../core/area'
import { catchUp, moveClock, resetClock } from '../../core/clock'
import { db, resetRecords } from '../../core/db'
import { endOrder, findOrders, redeem } from '../order/orders'
import './pomelos'
import './shipments'

beforeEach(() => {
  // One test moves the clock by 48 hours, which must not carry over to the next.
  resetClock()
  resetRecords()
})

/**
 * Positions in `db.users`. The last one stands for a user who hasn't joined the star's community.
 */
const [FAN, FRIEND, STARLESS] = [0, 1, 6]
const [LINXIA, ZHOUYU] = [1, 2]
const [WHITE, RED] = [1, 2]

const call = <Reply = object>(who: number, path: string, body: object = {}) => {
  const me = db.users[who]!
  catchUp()
  const sent = { body, me, user: me, origin: '' } as Call
  return handlers[`/activity/helpFarmers/${path}`]!(sent) as Reply
}

const order = (who: number, fields: object) =>
  call<{ charge: string }>(who, 'build', {
    paytype: 1,
    channel: 'alipay',
    goodsid: WHITE,
    nsize: 1,
    tuanid: 0,
    starid: LINXIA,
    ...fields,
  }).charge
/**
 * Returns whether the payment was accepted, as `redeem` does.
 */
const buy = (who: number, fields: object) => redeem(order(who, fields))

const launch = (tree = 1) => call<{ id: number }>(FAN, 'dotuan', { tree, starid: LINXIA }).id
const group = (tuanid: number) => call<{ datas: GroupDetail }>(FAN, 'tuanDetail', { tuanid }).datas
const star = (starid: number) => call<{ star: FarmStar }>(FAN, 'star', { starid }).star
const farm = (who = FAN) => call<{ config: FarmConfig; mine: FarmTotals }>(who, 'config')

test('a group gets its trees once its weight is sold, and all purchases count for its star', () => {
  // The sample records may already hold sales, so the result is compared with the state before.
  const [before, other] = [star(LINXIA), star(ZHOUYU)]
  const tuanid = launch()
  buy(FAN, { tuanid, nsize: 4 })
  // Four portions of 5 make 20 sold. The 50 here is the group's target for one tree, not its
  // sales.
  expect(group(tuanid)).toMatchObject({ status: OPEN, weight: 50, stime: 0 })

  // Built while the group is open and paid after it is complete, so it tests the check at payment.
  const late = order(FAN, { tuanid })
  // Six portions add 30 to the 20 and reach the target of 50 exactly. The star sent here is
  // ignored in favour of the group's star, which is why the second star's row stays the same
  // below.
  buy(FRIEND, { tuanid, nsize: 6, starid: ZHOUYU })
  expect(group(tuanid).status).toBe(DONE)
  expect(group(tuanid).stime).toBeGreaterThan(0)
  expect(redeem(late)).toBe(false)
  expect(() => order(FRIEND, { tuanid })).toThrow('团购已结束')
  expect(star(LINXIA)).toMatchObject({ tree: before.tree + 1, weight: before.weight + 50 })
  expect(star(ZHOUYU)).toEqual(other)
})

test('an incomplete group fails after 48 hours, and buyers keep their pomelos', () => {
  const tuanid = launch()
  buy(FRIEND, { tuanid, nsize: 2 })
  const unpaid = order(FRIEND, { tuanid })
  // A group is open only while its end lies after the current time, so exactly 48 hours are enough
  // to end it.
  moveClock(48 * HOUR)
  expect(group(tuanid).status).toBe(FAILED)
  expect(redeem(unpaid)).toBe(false)
  // The two portions of 5 still belong to the buyer although the group has failed.
  expect(farm(FRIEND).mine.goods[WHITE]).toEqual({ weight: 10, nsize: 2 })
})

test('the last portions go to the first payment', () => {
  // Unpaid orders reserve nothing, so 12 portions and 1 more can both be ordered from a stock of
  // 12.
  const charges = [order(FAN, { goodsid: RED, nsize: 12 }), order(FAN, { goodsid: RED })]
  redeem(charges[0]!)
  expect(() => order(FAN, { goodsid: RED })).toThrow('商品库存不足')
  expect(redeem(charges[1]!)).toBe(false)
})

test.each([
  ['an order without portions', () => order(FAN, { nsize: 0 }), '请填写购买数量'],
  ['half a portion', () => order(FAN, { nsize: 0.5 }), '请填写购买数量'],
  ['more than the stock', () => order(FAN, { goodsid: RED, nsize: 13 }), '商品库存不足'],
  ['an order without a star', () => order(STARLESS, {}), '请先加入明星社区'],
  ['a group without a tree', () => launch(0), '请填写柚子树数量'],
  ['a group with more than 50 trees', () => launch(51), '一次最多认领50棵柚子树'],
])('%s is refused', (_, ask, says) => {
  // The table holds functions, so each order is made inside its test, after the records were
  // reset.
  expect(ask).toThrow(says)
})

test('a parcel reserves its portions at once, and releases them when it is deleted', () => {
  const address = { name: '栗子', tel: '138', citykey: '30', city: '拉萨', address: '北京中路' }
  const left = () => farm(FRIEND).mine.goods[WHITE]!.nsize
  const parcels = () => call<{ list: Shipment[] }>(FRIEND, 'ships').list
  const send = (nsize: number, fields: object = {}) =>
    call(FRIEND, 'doship', { goodsid: WHITE, nsize, address, ...fields })
  // All six portions come from one order. This matters below, where the refund of that order is
  // refused.
  buy(FRIEND, { tuanid: launch(), nsize: 6 })

  send(2)
  const [{ id } = { id: 0 }] = parcels()
  expect(left()).toBe(4)
  // Two of six portions are reserved by the first parcel, so 5 exceeds the remaining 4.
  expect(() => send(5)).toThrow('发货数量不的超过剩余数量')
  expect(() => send(1, { address: { ...address, city: ' ' } })).toThrow('请填写所在市（区/ 县）')
  const change = (who: number, fields: object) =>
    call(who, 'doShipEdit', { id, status: 0, goodsid: WHITE, address, ...fields })
  // The parcel's own 2 portions count as free during a change: 4 left plus 2 allow 6, and then
  // none remain.
  change(FRIEND, { nsize: 6 })
  expect(left()).toBe(0)
  // A parcel of another user is refused as if it didn't exist.
  expect(() => change(FAN, { status: 4 })).toThrow('该订单不存在')

  // Pomelos that are about to be shipped can't be refunded.
  const [bought] = findOrders(({ optype, status }) => optype === 16 && status === PAID)
  expect(() => endOrder(bought!, REFUNDED)).toThrow('柚子已申请发货')
  // Status 4 deletes the parcel and gives its portions back, so all 6 are left again.
  change(FRIEND, { status: 4 })
  expect([left(), parcels()]).toEqual([6, []])
})
