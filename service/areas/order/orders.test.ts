import { KIND } from '@/areas/order/orderRecord'
import { beforeEach, expect, test, vi } from 'vitest'
import type { OrderRecord } from '@/areas/order/orderRecord'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import { operator } from '../../core/operator'
import { cards, discountCard, give } from '../plaza/cards'
import '../plaza/handlers'
import { sampleAddress } from '../user/addresses'
import { debitCoins, walletOf } from '../user/wallet'
import './desk'
import './handlers'
import { buildOrder, findOrders, onOrders, redeem, confirmPayment, type Order } from './orders'
import { paidBefore } from './pastOrders'

beforeEach(resetRecords)

const [FAN, OTHER] = [0, 1]
const asks = (body: object, who = FAN) => {
  const me = db.users[who]!
  return { body, me, user: me } as unknown as Call
}
const call = <Reply = object>(path: string, body: object = {}, who = FAN) =>
  handlers[path]!(asks(body, who)) as Reply
const show = (id: number) => call<{ order: OrderRecord }>('/user/order/myorder', { id }).order
const operate = async (action: string, { id }: Pick<Order, 'id'>) => {
  const path = `/orders/${encodeURIComponent(action)}`
  await operator.request(path, { method: 'POST', body: JSON.stringify({ id }) })
}

const way = { paytype: 6, channel: 'alipaygs' }
const item = { itemid: 1, name: '小熊', ads: '', nums: 1, amount: 100 }
const purchase = { title: '小熊', items: [item] }
const newest = () => findOrders(() => true)[0]!

const effects = { paid: vi.fn(), closed: vi.fn(), refunded: vi.fn() }
onOrders(KIND.MALL, effects)

/** Buys something refundable in the mall. */
function buy() {
  vi.clearAllMocks()
  const { charge } = buildOrder(asks(way), { ...purchase, optype: KIND.MALL, isrefunds: 1 }) as {
    charge: string
  }
  redeem(charge)
  return newest()
}
const ask = ({ id }: Order, status = 1, remark = '买多了') =>
  call('/user/order/refunds', { id, status, remark })

test('a requested refund is decided as a refund, never as a transfer', async () => {
  const order = buy()
  expect(() => ask(order, 1, ' ')).toThrow('请输入退款原因')
  ask(order)
  expect(order.status).toBe(4)
  expect(() => ask(order)).toThrow('无法申请退款')
  await operate('通过', order)
  expect(order.status).toBe(4)
  ask(order, 0)
  expect(order.status).toBe(1)
  expect(() => ask(order, 0)).toThrow('没有申请退款')

  ask(order)
  await operate('拒绝退款', order)
  expect(order.status).toBe(1)
  ask(order)
  await operate('同意退款', order)
  await operate('同意退款', order)
  expect(order.status).toBe(2)
  expect(
    [effects.paid, effects.refunded, effects.closed].map(({ mock }) => mock.calls.length),
  ).toEqual([1, 1, 0])
})

test('a refund takes the coins back, and is refused once they are spent', async () => {
  const { id } = db.users[OTHER]!
  const order = () => {
    const body = { ...way, goodsid: 2, nsize: 2 }
    redeem(call<{ charge: string }>('/payment/build', body, OTHER).charge)
    return newest()
  }
  await operate('退款', order())
  expect(walletOf(id).last_coin).toBe(0)

  const spent = order()
  debitCoins(id, 1, '送花')
  await operate('退款', spent)
  expect(spent.status).toBe(1)
  expect(walletOf(id).last_coin).toBe(219)
})

test('a transfer stays a transfer after the buyer has opened another payment and cancelled it', async () => {
  const transfer = { paytype: 4, channel: 'transfer', eftimg: '/a.png', serialno: '1' }
  // Pages of the mall don't offer transfers, so they are refused.
  const mall = { ...purchase, optype: KIND.MALL }
  expect(() => buildOrder(asks(transfer), mall)).toThrow('不支持该支付方式')
  buildOrder(asks(way), mall)
  const { id } = newest()
  expect(() => call('/user/order/etfpay', { ...transfer, id })).toThrow('不支持该支付方式')

  buildOrder(asks(transfer), { ...purchase, optype: KIND.CUSTOM })
  const order = newest()
  await operate('退回', order)
  call('/paycenter/conpay', { ...way, orderid: order.id })
  expect(order).toMatchObject({ status: 0, channel: 'transfer' })
  call('/user/order/etfpay', { ...transfer, id: order.id })
  await operate('通过', order)
  expect(order.status).toBe(1)

  // After a transfer, the provider's earlier charge takes no money, because staff may still find the transfer.
  const { charge } = buildOrder(asks(way), { ...purchase, optype: KIND.CUSTOM }) as {
    charge: string
  }
  call('/user/order/etfpay', { ...transfer, id: newest().id })
  expect(redeem(charge)).toBe(false)
  expect(newest()).toMatchObject({ status: 4, channel: 'transfer' })
})

test.each([
  { paytype: 4, channel: 'transfer' },
  { paytype: 8, channel: 'prjpay' },
  { paytype: 6, channel: 'transfer' },
  {},
])('an unpaid order can only be paid through a provider, not by %j', (other) => {
  buildOrder(asks(way), { ...purchase, optype: KIND.CUSTOM })
  const { id } = newest()
  expect(() => call('/paycenter/conpay', { ...other, id })).toThrow('不支持该支付方式')
})

test('the fee is computed from the price after the discount', () => {
  give(db.users[FAN]!.id, discountCard('公益十元卡', 1, 10, { ustype: 8 }))
  const terms = { ...purchase, optype: 8, usage: 8, feeRatio: 0.006 } as const
  const build = (payable: string) =>
    buildOrder(asks({ ...way, payable, vcardid: cards.held[0]!.id }), terms)
  expect(() => build('90.00')).toThrow('价格有变动')
  build('90.54')
  expect(newest()).toMatchObject({ amount: 90.54, discount: 10 })
  // Pages without a choice of cards get no discount, even if a card is valid everywhere.
  give(db.users[FAN]!.id, discountCard('全场十元卡', 1, 10))
  buildOrder(asks({ ...way, vcardid: cards.held[0]!.id }), { ...purchase, optype: KIND.WISH })
  expect(newest()).toMatchObject({ amount: 100, discount: 0 })
})

test('a new order of the same things closes the unpaid one; a refused or different one doesn’t', () => {
  const build = (value: string, more = {}) => {
    const remarks = [{ name: '刻字', value, isempty: 0 }]
    buildOrder(asks({ ...way, ...more }), { ...purchase, optype: KIND.MALL, remarks })
    return newest()
  }
  const first = build('LX')
  expect(() => build('LX', { payable: '0.5' })).toThrow('价格有变动')
  const other = build('ZY')
  expect([first.status, other.status]).toEqual([0, 0])
  build('LX')
  expect([first.status, other.status, newest().status]).toEqual([-1, 0, 0])
})

test('after a cancelled payment the card is available for other orders until one is paid', () => {
  give(db.users[FAN]!.id, discountCard('商城十元卡', 1, 10, { ustype: 7 }))
  const [card] = cards.held
  const build = (title: string, more = {}) =>
    buildOrder(asks({ ...way, vcardid: card!.id, ...more }), {
      ...purchase,
      title,
      optype: KIND.MALL,
      usage: 7,
    })
  build('小熊')
  const first = newest()
  expect(() => build('围巾', { payable: 1 })).toThrow('价格有变动')
  expect(first.status).toBe(0)
  build('围巾')
  expect([first.status, newest()]).toMatchObject([-1, { status: 0, discount: 10 }])
  confirmPayment(newest())
  expect(() => build('小熊')).toThrow('该技能卡无法使用')
})

test('features that share a kind only get events of their own orders', () => {
  const heard: string[] = []
  const hears = (sort: string) =>
    onOrders(5, {
      about: ({ note }) => note?.sort === sort,
      paid: () => void heard.push(sort),
    })
  hears('sign')
  hears('sign')
  hears('balance')
  const build = (note: object, more = {}) =>
    buildOrder(asks(way), { ...purchase, optype: 5, note: { ...note }, ...more })
  build({ sort: 'sign' })
  confirmPayment(newest())
  const { ordersn } = build({ sort: 'balance' }, { unlisted: true, yyaid: 3 })
  confirmPayment(newest())
  expect(heard).toEqual(['sign', 'sign', 'balance'])

  // The balance can be opened by its number, but it is not in the list of orders.
  const { order } = call<{ order: OrderRecord }>('/user/order/detail', { s: ordersn })
  expect(order).toMatchObject({ id: -1, yyaid: 3, status: 1 })
  const { list } = call<{ list: OrderRecord[] }>('/user/order', { optype: 5, limit: 5 })
  expect(list.map((row) => row.ordersn)).not.toContain(ordersn)
})

test('a card in an unpaid order is listed as available', () => {
  const held = expect.objectContaining({ name: '八元充值卡', isuse: 0 })
  for (const asked of [{ isuse: -1 }, { isuse: 0 }, { isuse: 0, ustype: 0 }]) {
    expect(call<{ mcards: object[] }>('/square/mine/vcards', asked).mcards).toContainEqual(held)
  }
})

test('orders are sorted by time, in whatever order they were added', () => {
  const [fan] = db.users
  for (const hours of [1, 900, 30]) paidBefore(fan!.id, { ...purchase, optype: KIND.PETS }, hours)
  const times = [0, 1].flatMap((issegs) =>
    call<{ list: OrderRecord[] }>('/user/order', { issegs, limit: -1 }).list.map(
      ({ stime }) => stime,
    ),
  )
  expect(times).toHaveLength(33)
  expect(times).toEqual([...times].sort((one, other) => other - one))
})

test('buyers change the address until the parcel is sent, and remarks at any time', async () => {
  const move = (address: number) =>
    call('/user/order/editaddress', { id, address: { id: address, name: '骗子' } })
  const address = sampleAddress(db.users[FAN]!.id)
  const remarks = [{ name: '刻字', value: 'LX', isempty: 0 }]
  buildOrder(asks(way), { ...purchase, optype: KIND.MALL, address, remarks })
  const order = newest()
  const { id } = order
  expect(() => move(402)).toThrow('无法修改收货地址')
  confirmPayment(order)
  expect(() => move(391)).toThrow('收货地址不存在')
  move(402)
  expect(JSON.parse(show(id).attchs!)).toMatchObject({ id: 402, name: '小满(公司)' })
  await operate('发货', order)
  expect(show(id).logistics).toHaveLength(1)
  expect(() => move(401)).toThrow('无法修改收货地址')

  const say = (value: string) =>
    call('/user/order/remark', {
      id,
      remark: '轻放',
      remarks: [{ name: '改名', value, isempty: 1 }],
    })
  expect(() => say(' ')).toThrow('请填写“刻字”备注信息')
  say('小满')
  expect(show(id).remark).toBe('轻放')
  expect(JSON.parse(show(id).remarks!)).toEqual([{ name: '刻字', value: '小满', isempty: 0 }])
})
