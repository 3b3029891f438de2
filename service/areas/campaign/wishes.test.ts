/*
 * Tests wishes from order to decision by calling the request handlers directly, as one of two
 * sample users, and by sending staff actions to the operator desk. Payments are simulated by
 * redeeming the charge that a build returns. The clock and the records are reset before each test,
 * so wishes made in one don't show up in another.
 */
import { beforeEach, expect, test } from 'vitest'
import { PAID, REFUNDED, type OrderRecord } from '@/areas/order/orderRecord'
import { DAY } from '@/libs/core/dates'
import { handlers, type Call } from '../../core/area'
import { catchUp, moveClock, resetClock } from '../../core/clock'
import { db, resetRecords } from '../../core/db'
import { operator } from '../../core/operator'
import '../order/handlers'
import { endOrder, findOrder, findOrders, redeem } from '../order/orders'
import './wishes'

// The clock goes first, because the sample data is dated relative to it.
beforeEach(() => {
  resetClock()
  resetRecords()
})

const [FAN, FRIEND] = [0, 1]
/**
 * Both me and user are filled in, so this can't stand for a visitor without an account.
 */
const call = <Reply = object>(who: number, path: string, body: object = {}) => {
  const me = db.users[who]!
  return handlers[path]!({ body, me, user: me, origin: '' } as Call) as Reply
}

const wish = { phone: '13800000001', weixin: 'xiaoman', remark: '想听一次现场' }
/**
 * The given fields come last and can override the wish with bad values or add an orderid.
 */
const build = (fields: object = {}, who = FAN) =>
  call<{ charge: string }>(who, '/wishs/build', {
    paytype: 6,
    channel: 'alipaygs',
    ...wish,
    ...fields,
  }).charge
const read = (id: number) =>
  call<{ order: OrderRecord }>(FAN, '/user/order/myorder', { id, issegs: 0 }).order
/**
 * The action names are Chinese and part of the path, hence the encoding.
 */
const staff = (action: string, fields: object) =>
  operator.request(`/wishes/${encodeURIComponent(action)}`, {
    method: 'POST',
    body: JSON.stringify(fields),
  })

/**
 * Takes the first order found, which relies on new orders being at the front.
 */
function makeWish() {
  redeem(build())
  return read(findOrders(() => true)[0]!.id)
}

test('an additional payment for a wish is paid once, at the requested amount, and refunded with the wish', async () => {
  const { id, wish: made } = makeWish()
  expect(() => build({ orderid: id })).toThrow('该愿望无需补款')
  await staff('追加款项', { id: made!.id, money: '20' })
  expect(() => build({ orderid: id }, FRIEND)).toThrow('订单不存在')

  // This attempt is left unpaid. The next build closes it, so redeeming it afterwards must fail.
  // The next one also sends empty texts and an amount of 0.01, neither of which may have an
  // effect.
  const left = build({ orderid: id })
  redeem(build({ orderid: id, phone: '', weixin: '', remark: '', amount: 0.01 }))
  expect(redeem(left)).toBe(false)
  expect(read(id).wish).toMatchObject({ ...wish, money: 20 })
  const extra = read(read(id).wish!.bkorderid)
  expect(extra).toMatchObject({ amount: 20, prepaidorderid: id, status: PAID, remark: wish.remark })
  expect(() => build({ orderid: id })).toThrow('该愿望无需补款')

  // Ends the first order only; the additional one has to follow by itself.
  endOrder(findOrder(id)!, REFUNDED)
  expect(read(extra.id).status).toBe(REFUNDED)
})

test('a wish is refunded when it is refused or has no decision for 90 days', async () => {
  const [refused, granted, forgotten] = [makeWish(), makeWish(), makeWish()]
  await staff('拒绝', { id: refused.wish!.id })
  await staff('接受', { id: granted.wish!.id })
  const states = () => [refused, granted, forgotten].map(({ id }) => findOrder(id)!.status)
  // One day short of the term the forgotten wish is still paid. The next step lands on exactly 90
  // days, which already counts as expired.
  moveClock(89 * DAY)
  catchUp()
  expect(states()).toEqual([REFUNDED, PAID, PAID])
  moveClock(DAY)
  catchUp()
  expect(states()).toEqual([REFUNDED, PAID, REFUNDED])
})

test('a granted wish can’t be changed or refunded', async () => {
  const { id, wish: made } = makeWish()
  const change = (who: number, fields: object = {}) =>
    call(who, '/wishs/dosave', { ...wish, id: made!.id, ...fields })
  // Still possible while the wish is waiting.
  change(FAN, { weixin: 'xiaoman_2' })
  expect(read(id).wish!.weixin).toBe('xiaoman_2')
  expect(() => change(FRIEND)).toThrow('愿望不存在')
  await staff('接受', { id: made!.id })
  expect(() => change(FAN)).toThrow('愿望已通过审核，无法修改')
  const refund = () => call(FAN, '/user/order/refunds', { id, status: 1, remark: '不想要了' })
  expect(refund).toThrow('该订单无法申请退款')
})

test.each([
  [{ phone: '1380000000112345' }, '请输入正确的手机号'],
  [{ weixin: 'a b' }, '联系微信3个字符以上'],
  [{ remark: '' }, '请输入愿望描述'],
])('a wish with %j is refused', (fields, says) => {
  expect(() => build(fields)).toThrow(says)
})

// The same field is called 愿望描述 when a wish is made and 备注 when it is changed. 5001 characters are
// one more than allowed.
test('a refused change of a wish names the field as on the order', () => {
  const { id } = makeWish().wish!
  const change = (remark: string) => call(FAN, '/wishs/dosave', { ...wish, id, remark })
  expect(() => change('')).toThrow('请输入备注')
  expect(() => change('字'.repeat(5001))).toThrow('备注不能超过5000字')
})

test('only paid wishes count, and other users see them once they are granted', async () => {
  const pool = () => call<{ stats: number; list: string[] }>(FAN, '/wishs/stats')
  const size = () => pool().stats
  const before = size()
  // Not redeemed, so the wish exists but its order is unpaid.
  build()
  expect(size()).toBe(before)
  const { id } = makeWish()
  expect(size()).toBe(before + 1)
  const { remark, id: wish } = read(id).wish!
  expect(pool().list).not.toContain(remark)
  await staff('接受', { id: wish })
  expect(pool().list).toContain(remark)
  // A refund takes even a granted wish out of the count.
  endOrder(findOrder(id)!, REFUNDED)
  expect(size()).toBe(before)
})
