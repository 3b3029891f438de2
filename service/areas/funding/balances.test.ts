import { expect, test } from 'vitest'
import type { RefundRow, Sales } from '@/areas/funding/consoleRecord'
import { REFUNDED, type OrderCharge } from '@/areas/order/orderRecord'
import { HOUR } from '@/libs/core/dates'
import { moveClock } from '../../core/clock'
import { toBuyerView, endOrder, findOrder, findOrders, redeem } from '../order/orders'
import { call, FAN, form, FRIEND, goods, HEAD, launch } from '../../testing'
import './balances'
import './support'
import './console'
import './handlers'
import { donationOf, projectOf } from './projects'
import './refunds'

const choice = { paytype: 1, channel: 'alipay' }

/** Buys two pieces with a deposit of 20 each, ends the project, and sets the balance for each piece. */
async function deposit(bprice: string) {
  const id = await launch({ goods: [{ ...goods, price: '20', isprepaid: 1 }], isaddress: 0 })
  const [item] = projectOf(id).goods
  const items = [{ id: item!.id, nums: 2 }]
  redeem(call<OrderCharge>(FAN, '/join/build', { yyaid: id, ...choice, items }).charge)
  const order = findOrders(({ refid }) => refid === id)[0]!
  const before = toBuyerView(order)
  moveClock(25 * HOUR)
  call(HEAD, '/mine/setprepaied', { id, goods: { [item!.id]: bprice } })
  const pay = (who = FAN) =>
    call<OrderCharge>(who, '/join/prepaid', { ...choice, orderid: order.id }).charge
  return { id, order, before, pay, shown: () => toBuyerView(findOrder(order.id)!) }
}

test('the balance of a deposit is paid once and counts as support', async () => {
  const { id, order, before, pay, shown } = await deposit('30')
  expect(before).toMatchObject({ isprepaid: 3, prepaidAmount: 0 })
  expect(shown()).toMatchObject({ isprepaid: 1, prepaidAmount: 60, amount: 40 })
  expect(() => pay(FRIEND)).toThrow('订单不存在')

  const left = pay()
  expect(redeem(pay())).toBe(true)
  expect(redeem(left)).toBe(false)
  expect(shown()).toMatchObject({ isprepaid: 2, items: [{ bprice: 30 }] })
  expect(donationOf(projectOf(id))).toBe(100)
  expect(() => pay()).toThrow('无需补款')

  const [row] = call<{ list: RefundRow[] }>(HEAD, '/refund/orders', { id }).list
  expect(row).toMatchObject({ id: order.id, amount: 100 })
  expect(call<{ sales: Sales }>(HEAD, '/mine/sales', { actid: id }).sales.stats.amount).toBe(100)
})

test('no deposit goods can be added after the balances are set', async () => {
  const deposit = { ...goods, isprepaid: 1 }
  const id = await launch({ goods: [deposit] })
  const [item] = projectOf(id).goods
  call(HEAD, '/mine/setprepaied', { id, goods: { [item!.id]: '30' } })
  const add = (fresh: object) => call(HEAD, '/editinfo', { ...form, id, goods: [fresh] })
  expect(() => add(deposit)).toThrow('不能再添加定金商品')
  add(goods)
})

test('a balance is refunded only together with its deposit', async () => {
  const { id, order, pay, shown } = await deposit('30')
  expect(redeem(pay())).toBe(true)
  const balance = findOrders(({ note }) => note?.deposit === order.id)[0]!
  expect(() => endOrder(balance, REFUNDED)).toThrow('在定金的订单中操作')
  expect(donationOf(projectOf(id))).toBe(100)
  endOrder(order, REFUNDED)
  expect([balance.status, shown().status]).toEqual([REFUNDED, REFUNDED])
  expect(donationOf(projectOf(id))).toBe(0)
  const { stats } = call<{ sales: Sales }>(HEAD, '/mine/sales', { actid: id }).sales
  expect(stats).toMatchObject({ amount: 0, refunds: 100 })
})

test('a balance that is paid after the refund of its deposit is returned', async () => {
  const { id, order, pay } = await deposit('30')
  const late = pay()
  endOrder(order, REFUNDED)
  expect(redeem(late)).toBe(false)
  const [balance] = findOrders(({ note }) => note?.deposit === order.id)
  expect(toBuyerView(balance!).status).toBe(REFUNDED)
  expect(donationOf(projectOf(id))).toBe(0)
})

test('a balance of 0 requires no payment', async () => {
  const { pay, shown } = await deposit('0')
  expect(shown()).toMatchObject({ isprepaid: 3, prepaidAmount: 0 })
  expect(() => pay()).toThrow('无需补款')
})
