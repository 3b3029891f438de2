/*
 * Sends orders through the service's request handlers and lets something overtake them before the
 * money arrives: the clock, another buyer, staff or a deletion. The helpers build an order and
 * hand back its charge code and id. A test then triggers the event, in several cases runs catchUp,
 * and checks the resulting status, reason and refund. All steps work on shared records, so their
 * order matters.
 */
import { expect, test } from 'vitest'
import { CLOSED, IN_REVIEW, KIND, PAID, REFUNDED, UNPAID } from '@/areas/order/orderRecord'
import { selectedDays } from '@/areas/resource/booking'
import { DAY, getSymd, HOUR } from '@/libs/core/dates'
import { handlers, type Call } from '../../core/area'
import { catchUp, moveClock } from '../../core/clock'
import { db } from '../../core/db'
import { operator } from '../../core/operator'
import '../../core/server'
import { at, FAN, FRIEND, goods, launch } from '../../testing'
import { resources } from '../resource/resources'
import {
  toBuyerView,
  changeOrder,
  endOrder,
  findOrder,
  findOrders,
  redeem,
  confirmPayment,
  type Order,
} from './orders'

/** Orders whose items change or run out before the payment. */

const call = <Reply>(who: number, path: string, body: object) => {
  const me = db.users.find(({ id }) => id === who)!
  return handlers[path]!({ body, me, user: me, origin: '' } as Call) as Reply
}
const way = { paytype: 1, channel: 'alipay' }
const build = (who: number, path: string, body: object) => {
  const { charge } = call<{ charge: string }>(who, path, { ...way, ...body })
  // The reply is only used for its charge, so the id comes from the order list, which has to put
  // the newest order first. It must be read before another order is built.
  return { charge, id: findOrders(() => true)[0]!.id }
}
type Built = ReturnType<typeof build>

const project = (more: object) => launch({ isaddress: 0, expire: at(2), ...more })
const support = (who: number, yyaid: number) => {
  const [{ id = 0 } = {}] = call<{ datas: { goods: { id: number }[] } }>(who, '/idols/detail', {
    id: yyaid,
  }).datas.goods
  return build(who, '/idols/join/build', { yyaid, items: [{ id, nums: 2 }] })
}
const bid = (who: number, yyaid: number, nums: number) =>
  build(who, '/idols/auction/build', { yyaid, nums })

/**
 * Looked up anew on each call. Setting withdrawn doesn't touch the two fields tested here, so the
 * same resource is found afterwards.
 */
const wall = () => resources.list.find(({ iscdate, price }) => iscdate && price)!
/**
 * Computed once, so that all bookings ask for the same days and compete for them.
 */
const reserve = selectedDays(Number(getSymd(-3)), Number(getSymd(-5))).select
const bookedWall = () => ({ id: wall().id, reserve, nums: 1 })
const book = (who: number) => build(who, '/resource/order/build', { items: [bookedWall()] })

/**
 * Puts the buyer's first custom order into the given state with 12 of freight due, then builds a
 * payment of the same 12 for it. Each call sets the fee again, so several payments can be built
 * for the same goods.
 */
const freight = (state: Partial<Order> = { status: PAID }) => {
  const custom = findOrders(({ optype, userid }) => optype === KIND.CUSTOM && userid === FAN)[0]!
  const [line] = custom.items
  changeOrder(custom, { ...state, items: [{ ...line!, attchs: { shipfee: 12 } }] })
  return build(FAN, '/market/kmall/build', { ostype: 3, amount: 12, ordersn: custom.ordersn })
}

// Each row builds its order first and returns the overtaking event as a function, so that the
// event waits until the test has the charge and the id.
test.each<[string, () => Promise<[Built, () => unknown]>, string]>([
  [
    'its project has ended',
    async () => [support(FAN, await project({})), () => moveClock(3 * HOUR)],
    '应援活动已结束',
  ],
  [
    'others have bought the last pieces',
    async () => {
      const id = await project({})
      return [support(FAN, id), () => redeem(support(FRIEND, id).charge)]
    },
    '「礼包A」库存不足',
  ],
  [
    'the target is reached',
    async () => {
      // A stock of 9 covers both orders of 2 pieces, so it is the target of 40, not the stock,
      // that the second payment uses up.
      const id = await project({ issurpass: 0, amount: 40, goods: [{ ...goods, store: 9 }] })
      return [support(FAN, id), () => redeem(support(FRIEND, id).charge)]
    },
    '该活动累计金额不能超过目标数',
  ],
  [
    'somebody has bid more',
    async () => {
      // With 100 as the start and 10 a step, the friend's two steps come to 120, the figure in the
      // expected message.
      const item = { ...goods, price: '10', store: '1', maxbuy: '' }
      const id = await project({ ostype: 3, amount: '100', goods: [item] })
      return [bid(FAN, id, 1), () => redeem(bid(FRIEND, id, 2).charge)]
    },
    '当前出价不能少于120元',
  ],
  [
    'staff have withdrawn the item',
    async () => [book(FAN), () => (wall().withdrawn = true)],
    '已下架',
  ],
  ['the freight has been paid', async () => [freight(), () => redeem(freight().charge)], '运费'],
])('an order is closed when %s, and a late payment is refunded', async (_, order, says) => {
  const [{ charge, id }, meanwhile] = await order()
  meanwhile()
  catchUp()
  const { status, ended } = findOrder(id)!
  expect([status, ended]).toEqual([CLOSED, expect.stringContaining(says)])
  // The payment arrives after the order was closed.
  expect([redeem(charge), redeem(charge)]).toEqual([false, false])
  expect(toBuyerView(findOrder(id)!)).toMatchObject({ status: REFUNDED, ended })
  const { list } = call<{ list: { title: string }[] }>(FAN, '/user/sitemsg', {})
  // The count is exact, so refund messages left over from another row would break it.
  expect(list.filter(({ title }) => title === '订单已退款')).toHaveLength(2)
})

test('a second order replaces the first, and an unpaid one releases its item after a day', () => {
  const [first, second] = [book(FAN), book(FAN)]
  const states = () => [first, second].map(({ id }) => findOrder(id)!.status)
  expect(states()).toEqual([CLOSED, UNPAID])
  expect(() => book(FRIEND)).toThrow('已被预订')
  expect(() => call(FAN, '/paycenter/conpay', { ...way, orderid: first.id })).toThrow('重新下单')
  moveClock(DAY)
  catchUp()
  expect(states()).toEqual([CLOSED, CLOSED])
  // The days are free again. This is checked simply by the booking and its payment not throwing.
  confirmPayment(findOrder(book(FRIEND).id)!)
})

test('an order is closed at once when its payment is refused', () => {
  const { id } = book(FAN)
  wall().withdrawn = true
  const pay = () => call(FAN, '/paycenter/conpay', { ...way, orderid: id })
  expect(pay).toThrow('已下架')
  // No catchUp runs in this test: the refused attempt itself has to close the order.
  expect(findOrder(id)!.status).toBe(CLOSED)
})

test('a payment for an order that was deleted on another phone is refunded, and the order shows it', () => {
  const { charge, id } = book(FAN)
  const listed = () =>
    call<{ list: { id: number }[] }>(FAN, '/user/order', {}).list.some((row) => row.id === id)
  call(FAN, '/user/order/delete', { s: `${id};${FAN};0;` })
  expect(listed()).toBe(false)
  expect(redeem(charge)).toBe(false)
  expect(listed()).toBe(true)
  expect(toBuyerView(findOrder(id)!)).toMatchObject({ status: REFUNDED, ended: '您已删除该订单' })
})

test('a bank transfer that arrives after its order was closed is refunded once', async () => {
  // Spread after the default payment in build, so this paytype and channel replace the Alipay
  // ones.
  const transfer = { paytype: 4, channel: 'transfer', eftimg: '/a.png', serialno: '1' }
  const { id } = build(FAN, '/resource/order/build', { items: [bookedWall()], ...transfer })
  const press = (action: string) =>
    operator.request(`/orders/${encodeURIComponent(action)}`, {
      method: 'POST',
      body: JSON.stringify({ id }),
    })
  const row = async () => {
    const desks = (await (await operator.request('/desks')).json()) as {
      name: string
      rows: { id: number; text: string; actions: string[] }[]
    }[]
    return desks.find(({ name }) => name === 'orders')!.rows.find((row) => row.id === id)
  }
  // Sending the transfer back doesn't end the order. The day without payment does, as the reason
  // 超时未付款 below shows.
  await press('退回')
  moveClock(DAY)
  catchUp()
  // The buyer deletes the order, but the transfer can still arrive.
  call(FAN, '/user/order/delete', { s: `${id};${FAN};0;` })
  expect(await row()).toMatchObject({ actions: ['到账'] })
  await press('到账')
  expect(toBuyerView(findOrder(id)!)).toMatchObject({ status: REFUNDED, ended: '超时未付款' })
  // With no action left, staff can't confirm the same transfer again and cause a second refund.
  expect(await row()).toMatchObject({ text: expect.stringContaining('已退款'), actions: [] })
})

test('refunded freight is due again, and a refund of the goods includes it', () => {
  const pay = () => {
    const { charge, id } = freight()
    redeem(charge)
    return findOrder(id)!
  }
  const paid = pay()
  // This has to be the stored record and not a copy, because freights reads it again after each
  // step.
  const custom = findOrders(({ optype, userid }) => optype === KIND.CUSTOM && userid === FAN)[0]!
  const freights = () => [custom.shipfee, custom.items[0]!.attchs!.shipfee]
  // Paying moves the 12 from the line, where it is due, to the order, where it is paid. The refund
  // moves it back.
  expect(freights()).toEqual([12, 0])
  endOrder(paid, REFUNDED)
  expect(freights()).toEqual([0, 12])
  const next = pay()
  endOrder(custom, REFUNDED)
  expect(next.status).toBe(REFUNDED)
})

test('freight paid while the transfer for the goods is in review is refunded if no money arrives', () => {
  const { charge, id } = freight({ status: IN_REVIEW, channel: 'transfer' })
  redeem(charge)
  expect(findOrder(id)!.status).toBe(PAID)
  const custom = findOrders(({ optype, userid }) => optype === KIND.CUSTOM && userid === FAN)[0]!
  // The goods are only closed, not refunded, yet the freight already paid for them has to go back.
  endOrder(custom, CLOSED)
  expect(findOrder(id)!.status).toBe(REFUNDED)
})
