/*
 * Checks orders of placements from price to refund, by calling the handlers as three different
 * users. Most tests build an order, read it back with newest and then try to book the same days as
 * somebody else, since a refusal is the visible sign that days are held. Payment goes through
 * redeem with the charge from the build, and the refund goes through the operator's desk. Records
 * are reset before each test, so every calendar starts without the bookings of the others.
 */
import { beforeEach, expect, test } from 'vitest'
import type { OrderRecord } from '@/areas/order/orderRecord'
import { selectedDays } from '@/areas/resource/booking'
import { TAKEN, type CalendarMonth } from '@/components/time/calendar'
import { getSymd } from '@/libs/core/dates'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import { operator } from '../../core/operator'
import '../order/desk'
import '../order/handlers'
import { findOrders, redeem } from '../order/orders'
import '../order/needs'
import './orderHandlers'
import './handlers'
import { resources } from './resources'

beforeEach(resetRecords)

/**
 * Positions in db.users, not user ids.
 */
const [FAN, OTHER, HEAD] = [0, 1, 2]
const call = <Reply>(path: string, body: object = {}, who = FAN) => {
  const me = db.users[who]!
  return handlers[path]!({ body, me, user: me } as Call) as Reply
}
const find = (title: string) => resources.list.find((row) => row.title.includes(title))!
const screen = find('南京东路步行街')
const shelter = find('天河路')

/**
 * One selection of three days, which the prices and calendar counts below rely on.
 */
const reserve = selectedDays(Number(getSymd(-3)), Number(getSymd(-5))).select
const book = ({ id }: { id: number }, nums: number | string = 1) => ({ id, reserve, nums })
/**
 * Fields in more replace the defaults, which is how a test sends its own payable.
 */
const build = (items: object[], who = FAN, more = {}) => {
  const body = { paytype: 6, channel: 'alipaygs', vcardid: 0, items, ...more }
  return call<{ charge: string }>('/resource/order/build', body, who)
}
const newest = () => findOrders(() => true)[0]!

test('an order has the price of the service, not the one sent by the phone', () => {
  // Spread over each item last, so a handler that trusted the sent price would fail the amounts
  // below.
  const claimed = { price: 0.01, days: 1 }
  const items = [book(screen), book(shelter, '2')].map((entry) => ({ ...entry, ...claimed }))
  build(items)
  // Three days of the screen cost 54000, so 18000 a day. Two shelters for three days at 98 make
  // 588.
  expect(newest().items.map(({ amount }) => amount)).toEqual([54000, 588])
  expect(newest()).toMatchObject({ amount: 54588, status: 0 })
  expect(() => build([{ ...book(shelter), nums: -1 }])).toThrow('起预定')
  expect(() => build([])).toThrow('没有要支付的物品')
  expect(() => build([book(shelter)], FAN, { payable: 1 })).toThrow('价格有变动')
  // One shelter for three days is 3 × 98 = 294, and the amount is accepted as text.
  build([book(shelter)], FAN, { payable: '294.00' })

  build([book(shelter)], HEAD)
  // This user pays 85 a day instead of 98, so three days cost 255.
  expect(newest().amount).toBe(255)
  const ids = `${shelter.id},${find('黄浦江畔').id},999`
  const { prices } = call<{ prices: object }>('/resource/order/prices', { resourceids: ids }, HEAD)
  // Number-like keys of an object come out in ascending order, so this list follows the ids and
  // not the order of the request.
  expect(Object.values(prices)).toEqual([85, -1, -1])
})

test('the days of an order stay booked until it is closed or refunded', async () => {
  const freeDays = (who = OTHER) =>
    call<{ data: CalendarMonth[] }>('/resource/reserve', { resourceid: screen.id, month: 2 }, who)
      .data.flatMap(({ list }) => list)
      .filter(({ isreserve }) => isreserve !== TAKEN).length
  const all = freeDays()
  const { charge } = build([book(screen)])
  expect(freeDays()).toBe(all - 3)
  // The buyer can order the days of their own unpaid order again.
  expect(freeDays(FAN)).toBe(all)
  // A refused order releases the days that it could reserve.
  expect(() => build([book(find('三里屯')), book(screen)], OTHER)).toThrow('已被预订')
  build([book(find('三里屯'))], OTHER)
  redeem(charge)
  // Once paid, the days count as taken for the buyer too, unlike those of an unpaid order.
  expect(freeDays(FAN)).toBe(all - 3)
  expect(() => build([book(screen)], OTHER)).toThrow('已被预订')

  const { id, userid } = findOrders(({ title }) => title === screen.title)[0]!
  expect(() => call('/user/order/delete', { s: `${id};${userid};0;` })).toThrow('无法删除')
  const path = `/orders/${encodeURIComponent('退款')}`
  await operator.request(path, { method: 'POST', body: JSON.stringify({ id }) })
  // Succeeds only because the refund has released the days.
  build([book(screen)], OTHER)
})

test('ordering a placement again removes it from the unpaid order, which keeps the other one', () => {
  const other = find('三里屯')
  build([book(screen), book(other)])
  const first = newest()
  // A refused build must leave the older order as it was, although it had already reserved the
  // same days.
  expect(() => build([book(screen)], FAN, { payable: 1 })).toThrow('价格有变动')
  expect(first.items).toHaveLength(2)
  // The day lies outside the first selection, so the lines don't overlap and both stay.
  build([{ ...book(screen), reserve: selectedDays(Number(getSymd(-7))).select }])
  expect(first.items).toHaveLength(2)

  const { charge } = build([book(screen)])
  const [left] = first.items
  expect(first).toMatchObject({ status: 0, title: other.title, amount: left!.amount })
  redeem(charge)
  // The screen is held by the new paid order and the other placement by the older unpaid one.
  for (const taken of [screen, other]) expect(() => build([book(taken)], OTHER)).toThrow('已被预订')
  call('/user/order/delete', { s: `${first.id};${first.userid};0;` })
  // Deleting the unpaid order releases its last placement.
  build([book(other)], OTHER)
})

test("a submitted detail changes one field of one placement in the user's own order", () => {
  build([book(screen), book(shelter)])
  const { id, items } = newest()
  const line = () => call<{ order: OrderRecord }>('/user/order/myorder', { id }).order.items[1]!
  const answer = (sent: object, who = FAN) =>
    call('/user/order/setattchs', { id, issegs: 0, itemid: items[1]!.id, ...sent }, who)
  // A copy is needed, because comparing the line with itself would hide a change made in place.
  const untouched = structuredClone(items[0])
  // Registers an uploaded file under this path. The path tried further down isn't registered and
  // is refused.
  db.files.set('/m.png', { type: 'image/png', bytes: new Uint8Array(1) })

  // Each submission fills one field and sends null for the others. The check at the end finds both
  // values, so null doesn't erase an earlier answer.
  answer({ remarks: { words: '生日快乐' }, medias: null, kefu: null })
  answer({ remarks: null, medias: ['/m.png'], kefu: null })
  expect(() => answer({ remarks: null, medias: ['/stolen.png'], kefu: null })).toThrow('上传素材')
  expect(() => answer({ kefu: { name: '骗子', wx: 'wx:x' } })).toThrow('请选择客服')
  expect(() => answer({ remarks: { words: '改掉' } }, OTHER)).toThrow('订单不存在')

  expect(line().attchs).toMatchObject({
    remarks: [
      { key: 'words', val: '生日快乐' },
      { key: 'brand', val: '' },
    ],
    medias: { status: 0, media: ['/m.png'] },
  })
  expect(newest().items[0]).toEqual(untouched)
})
