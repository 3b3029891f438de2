/*
 * Runs whole marketplace sales through the service's request handlers and staff desks, then checks
 * what buyers, sellers and wallets see. The imports without names matter, because loading those
 * modules registers the handlers and desks. A typical scenario publishes goods, builds an order,
 * redeems its charge and moves the service's clock, so deadlines of days are reached at once. In
 * the checks, order status 1 means paid, 2 refunded and 3 an open refund request. Clock and
 * records are shared state and are reset before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import type { CharitySale, OwnGoods, SaleContributor } from '@/areas/market/marketRecord'
import type { OrderRecord } from '@/areas/order/orderRecord'
import type { BidTerms } from '@/components/auctions/bids'
import { DAY } from '@/libs/core/dates'
import { handlers, type Call } from '../../core/area'
import { catchUp, moveClock, resetClock } from '../../core/clock'
import { db, deleteAccount, resetRecords } from '../../core/db'
import { operator } from '../../core/operator'
import { amountOf, donations } from '../charity/donations'
import '../help/desk'
import '../help/handlers'
import '../order/desk'
import '../order/handlers'
import { findOrders, redeem } from '../order/orders'
import { walletOf } from '../user/wallet'
import './charitySale'
import './handlers'
import './publish'
import './questions'

beforeEach(() => {
  resetClock()
  resetRecords()
})

/**
 * These are positions in db.users, not user ids.
 */
const [FAN, SELLER, HEAD] = [0, 1, 2]

/**
 * Calls a handler directly, so a refusal reaches the test as an exception that toThrow can match.
 * The reply type is only asserted, not checked.
 */
const call = <Reply = object>(path: string, body: object = {}, who = FAN) => {
  const me = db.users[who]!
  return handlers[path]!({ body, me, user: me, origin: '' } as Call) as Reply
}
/**
 * Adds to the time already passed, in the unit of DAY. Due work is done before it returns, so
 * expectations can follow directly.
 */
const pass = (time: number) => {
  moveClock(time)
  catchUp()
}
/**
 * The action is a Chinese label inside the path, so it has to be encoded. The response isn't
 * examined; the effect shows in later expectations.
 */
const operate = (desk: string, action: string, id: number) => {
  const path = `/${desk}/${encodeURIComponent(action)}`
  return operator.request(path, { method: 'POST', body: JSON.stringify({ id }) })
}

/**
 * A fixed price of 30 plus 8 postage, which gives the 38 in later tests.
 */
const offer = {
  id: 0,
  optype: 0,
  categoryid: 5,
  title: '演唱会小熊',
  desc: '只拆封看过',
  ads: '/upfile/art/bear/400x400.svg',
  amount: 30,
  postfee: 8,
}
/** Publishes goods and returns their id. */
async function sell(more: object = {}) {
  call('/market/apply', { ...offer, ...more }, SELLER)
  // Takes the first row because add() puts new goods at the front. Calls must therefore run one
  // after another.
  const [goods] = call<{ list: OwnGoods[] }>('/market/mine', {}, SELLER).list
  // Fixed-price goods are published at once, but draws and auctions wait with ischeck 0. The
  // approval also starts their term of seven days.
  if (!goods!.ischeck) await operate('market', '通过', goods!.id)
  return goods!.id
}
const own = (id: number) =>
  call<{ list: OwnGoods[] }>('/market/mine', {}, SELLER).list.find((row) => row.id === id)!

const address = (who: number) => {
  const fields = { name: '木木', tel: '13800000009', citykey: '2', city: '静安', address: '1 号' }
  return call<{ data: object }>('/user/address/submit', fields, who).data
}
const newest = () => findOrders(() => true)[0]!
/**
 * Builds an order without paying it. The fields in more come last, so they replace defaults or add
 * a bid or a number of pieces.
 */
const order = (goodsid: number, who = FAN, more: object = {}) => {
  const way = { paytype: 1, channel: 'alipay', vcardid: 0, address: address(who) }
  const { charge } = call<{ charge: string }>(
    '/market/mine/build',
    { ...way, goodsid, ...more },
    who,
  )
  return { charge, id: newest().id }
}
/**
 * Redeeming the charge stands for the payment. Tests that expect a payment to be turned down call
 * order() and redeem() themselves.
 */
const buy = (goodsid: number, who = FAN, more: object = {}) => {
  const { charge, id } = order(goodsid, who, more)
  expect(redeem(charge)).toBe(true)
  return id
}
const bought = (id: number, who = FAN) =>
  call<{ order: OrderRecord }>('/user/order/myorder', { id }, who).order
const money = (who: number) => walletOf(db.users[who]!.id).last_amount

test('other users see the seller’s street but not the exact position', async () => {
  const point = { longitude: 121.5512, latitude: 31.2134 }
  const id = await sell({ location: { isopen: 1, address: '上海市浦东新区锦绣路', point } })
  const place = (who: number) =>
    call<{ datas: { location: string } }>('/market/detail', { id }, who).datas.location
  expect(place(SELLER)).toContain('31.2134')
  expect(place(FAN)).toContain('锦绣路')
  // 31.2 is the latitude to one decimal, so even a rounded position would fail here.
  expect(place(FAN)).not.toContain('31.2')
})

test('only the seller and users who have paid see blocked goods', async () => {
  const id = await sell({ optype: 1, amount: 10 })
  buy(id, HEAD, { nsize: 1 })
  // Blocking also calls payBack() for the goods, and HEAD must still be able to open them
  // afterwards.
  await operate('market', '屏蔽', id)
  const look = (who: number) => () => call('/market/detail', { id }, who)
  expect(look(FAN)).toThrow('未上架')
  for (const who of [SELLER, HEAD]) expect(look(who)).not.toThrow()
})

test('blocked goods need a new review before they are published again', async () => {
  const id = await sell()
  await operate('market', '屏蔽', id)
  const takeDown = () => call('/market/mine/status', { goodsid: id, status: 1 }, SELLER)
  expect(takeDown).toThrow('未上架')
  // The copy is a new record, but submit() gets the blocked goods as its predecessor and therefore
  // sends the copy to review despite its fixed price.
  const copy = call<{ id: number; ischeck: number }>('/market/index/cpgoods', { id }, SELLER)
  const change = () => call('/market/apply', { ...offer, id }, SELLER)
  // The second change affects goods that are already in review.
  expect([copy, change(), change()]).toMatchObject([{ ischeck: 0 }, { ischeck: 0 }, { ischeck: 0 }])
  await operate('market', '通过', id)
  expect(change()).toMatchObject({ ischeck: 1 })
})

test.each([
  ['desc', '描述不能超过5000字'],
  ['title', '标题不能超过200字'],
])('a %s that is too long is refused instead of cut off', (field, says) => {
  // One more character than a description may have, and far more than the 200 of a title, so one
  // length serves both cases.
  const sent = { ...offer, [field]: '长'.repeat(5001) }
  expect(() => call('/market/apply', sent, SELLER)).toThrow(says)
})

test('goods go to the first payment, and the seller is paid when they arrive', async () => {
  const id = await sell()
  expect(() => order(id, SELLER)).toThrow('不能购买自己')
  // The amount sent by the buyer has no effect on a fixed price: the order still costs 30 + 8 =
  // 38.
  const slower = order(id, HEAD, { amount: 0.01 })
  expect(bought(slower.id, HEAD)).toMatchObject({ amount: 38, shipfee: 8 })
  const mine = buy(id)
  expect(redeem(slower.charge)).toBe(false)
  expect(bought(slower.id, HEAD)).toMatchObject({ status: 2, ended: '该宝贝已售出' })
  expect(() => order(id, HEAD)).toThrow('已售出')
  expect(() => call('/market/apply', { ...offer, id }, SELLER)).toThrow('已有人付款')

  const parcel = { goodsid: id, express: 'shunfeng', trackno: 'SF100' }
  expect(() => call('/market/mine/logistics', parcel, HEAD)).toThrow('暂无权限')
  call('/market/mine/logistics', parcel, SELLER)
  expect(bought(mine)).toMatchObject({ shipstatus: 1, logistics: [{ trackno: 'SF100' }] })
  expect(() => call('/market/mine/status', { goodsid: id, status: 2 }, HEAD)).toThrow('没有购买')
  const before = money(SELLER)
  // Nobody confirms receipt, so the parcel counts as received after 15 days and the seller gets
  // the 38.
  pass(15 * DAY)
  expect(money(SELLER) - before).toBe(38)
  expect(bought(mine)).toMatchObject({ shipstatus: 2, isrefunds: 0 })
  expect(() => call('/market/mine/status', { goodsid: id, status: 2 })).toThrow('已确认收货')
  // After the payout to the seller, the order can't be refunded any more.
  await operate('orders', '退款', mine)
  expect(bought(mine).status).toBe(1)
})

test('a payment is refunded if the seller has turned a charity sale into a normal one', async () => {
  const id = await sell({ isgysite: 1, starid: 1 })
  const { charge, id: orderid } = order(id)
  // This form leaves out isgysite, so the goods become a normal sale. The unpaid order doesn't
  // prevent the change, but its payment no longer matches the goods.
  call('/market/apply', { ...offer, id }, SELLER)
  expect(redeem(charge)).toBe(false)
  expect(bought(orderid).ended).toContain('公益捐赠有变动')
})

test('the seller of a charity sale only gets the postage, and the rest is donated', async () => {
  const sale = () => call<CharitySale>('/activity/gymarket/nsize', { starid: 1 }).nsize
  const sellers = () =>
    call<{ list: SaleContributor[] }>('/activity/gymarket/stats', { starid: 1 }).list
  const others = sale()
  const id = await sell({ isgysite: 1, starid: 1 })
  expect(sale()).toBe(others + 1)
  buy(id)
  // Payment alone doesn't make the seller a contributor; that takes the buyer's confirmation
  // below.
  expect(sellers()).toEqual([])
  const before = money(SELLER)
  call('/market/mine/status', { goodsid: id, status: 2 })
  expect(sellers()).toMatchObject([{ ttlAmount: 30 }])
  expect(money(SELLER) - before).toBe(8)
  expect(donations()[0]).toMatchObject({ userid: db.users[SELLER]!.id, starid: 1, gyproject: 8 })
  expect(amountOf(donations()[0]!)).toBe(30)
})

test('a bid must exceed the highest one, and only losing bidders get a refund', async () => {
  const id = await sell({ optype: 2, amount: 100 })
  const least = (who: number) => call<BidTerms>('/market/auction/minprice', { goodsid: id }, who)
  expect(() => order(id, FAN, { amount: 99 })).toThrow('出价')
  const late = order(id, HEAD, { amount: 100 })
  const first = buy(id, FAN, { amount: 100 })
  expect(() => order(id, HEAD, { amount: 100 })).toThrow('不能少于100元')
  // Another bid was paid first, so this payment is refunded.
  expect(redeem(late.charge)).toBe(false)
  expect(bought(late.id, HEAD)).toMatchObject({ status: 2, ended: '当前出价不能少于100元' })
  const lost = buy(id, HEAD, { amount: 101 })
  // FAN has paid 100 and HEAD leads with 101, so the difference is 1. A bid has to go beyond it: 1
  // only draws level, while 2 brings FAN to 102.
  expect(least(FAN)).toEqual({ amount: 1, paiedAmount: 100 })
  expect(() => order(id, FAN, { amount: 1 })).toThrow('不能少于1元')
  expect(() => order(id, FAN, { amount: 1.5 })).toThrow('出价')
  buy(id, FAN, { amount: 2 })
  // All payments of a bidder get the latest address.
  expect(bought(first).attchs).toBe(newest().attchs)
  // With 101 + 2 = 103 this would beat FAN's 102, but it is paid only after the auction has ended.
  const unpaid = order(id, HEAD, { amount: 2 })

  expect(() => call('/market/mine/refundsDirect', { orderid: lost }, HEAD)).toThrow('无法退款')
  pass(7 * DAY)
  expect(redeem(unpaid.charge)).toBe(false)
  expect(bought(first)).toMatchObject({ isaward: 1, isrefunds: 0 })
  call('/market/mine/refundsDirect', { orderid: lost }, HEAD)
  expect(bought(lost, HEAD)).toMatchObject({ status: 2, isaward: 0 })
  // If the seller never ships, the buyer gets a refund.
  pass(15 * DAY)
  expect(bought(first)).toMatchObject({ status: 2, ended: '卖家超时未发货' })
})

test('the seller isn’t paid while the winner of an auction has an open ticket about the parcel', async () => {
  const goodsid = await sell({ optype: 2, amount: 100 })
  const orderid = buy(goodsid, FAN, { amount: 100 })
  pass(7 * DAY)
  call('/market/mine/logistics', { goodsid, express: 'shunfeng', trackno: 'SF404' }, SELLER)
  const photo = '/upfile/empty-box.png'
  db.files.set(photo, { type: 'image/png', bytes: new Uint8Array() })
  const question = { title: '没有收到', data: '单号查不到', categoryid: 4, attchs: [photo] }
  call('/hcenter/event/publish', { ...question, orderid })
  const before = money(SELLER)
  pass(15 * DAY)
  expect(money(SELLER)).toBe(before)
  await operate('tickets', '结案', bought(orderid).eventid!)
  // The 15 days are already over, so the payout follows as soon as the ticket is closed.
  pass(1)
  // The form contains a postage of 8, but the payout for this auction is the bid alone.
  expect(money(SELLER) - before).toBe(100)
})

test('a draw has a winner if it reaches its amount; otherwise the seller decides', async () => {
  // The sales run one after another, because sell() finds its goods as the newest ones. Both draws
  // get 2 + 1 = 3 pieces, which reaches the amount 3 but not 10.
  const ids = [await sell({ optype: 1, amount: 3 }), await sell({ optype: 1, amount: 10 })]
  const [full, short] = ids.map((id) => [buy(id, FAN, { nsize: 2 }), buy(id, HEAD, { nsize: 1 })])
  const decide = (status: number) =>
    call('/market/mine/sentSatus', { goodsid: ids[1], status }, SELLER)
  expect(() => decide(1)).toThrow('无法处理')
  pass(7 * DAY)
  // Either buyer may win, so the results are sorted: 1 is the winner and 2 the loser.
  const results = [bought(full![0]!).isaward, bought(full![1]!, HEAD).isaward]
  expect(results.sort()).toEqual([1, 2])
  expect(bought(full![0]!).isrefunds).toBe(0)

  expect(own(ids[1]!)).toMatchObject({ isexpire: -1, isreject: 0, paystats: 3, status: 0 })
  expect(bought(short![0]!).isrefunds).toBe(1)
  decide(1)
  expect([bought(short![0]!).status, bought(short![1]!, HEAD).status]).toEqual([2, 2])
  expect(() => decide(2)).toThrow('无法处理')
})

const request = (goodsid: number) =>
  call('/market/mine/refund', { goodsid, title: '不想要了', data: '买错了', thumbs: [] })

test('a buyer gets a refund if the seller agrees or doesn’t respond; refused requests end with a ruling, a withdrawal or a deadline', async () => {
  const ask = async () => {
    const goodsid = await sell()
    const id = buy(goodsid)
    request(goodsid)
    expect(bought(id).status).toBe(3)
    return { goodsid, id, eventid: bought(id).eventid! }
  }
  const agreed = await ask()
  expect(own(agreed.goodsid).refundstatus).toBe(1)
  call('/market/mine/drawback', { goodsid: agreed.goodsid }, SELLER)
  const withdrawn = await ask()
  call('/market/mine/cancelRefunds', { orderid: withdrawn.id })
  const refused = await ask()
  call('/hcenter/event/reject', { eventid: refused.eventid, data: '已经寄出' }, SELLER)
  expect(() => call('/hcenter/event/detail', { eventid: refused.eventid }, HEAD)).toThrow('不存在')
  const silent = await ask()
  const dropped = await ask()
  call('/hcenter/event/reject', { eventid: dropped.eventid, data: '已经寄出' }, SELLER)
  // A request that the seller handles can only be withdrawn in its ticket.
  expect(() => call('/user/order/refunds', { id: dropped.id, status: 0 })).toThrow('无法申请退款')

  const closed = await ask()
  call('/hcenter/event/reject', { eventid: closed.eventid, data: '已经寄出' }, SELLER)
  call('/hcenter/event/notify', { eventid: closed.eventid })
  call('/hcenter/event/dostatus', { eventid: closed.eventid, isclose: 1, score: 4 })

  const asked = [agreed, withdrawn, refused, silent, dropped, closed]
  const states = () => asked.map(({ id }) => bought(id).status)
  expect(states()).toEqual([2, 1, 3, 3, 3, 1])
  // The seller has two days to respond. Only silent goes from 3 to 2, because the seller has
  // already refused the other requests that are still open.
  pass(2 * DAY)
  expect(states()).toEqual([2, 1, 3, 2, 3, 1])
  expect(bought(silent.id).ended).toBe('退款申请超过48小时未处理')
  // The appeal has to come before the next deadline: five days later dropped falls back from 3 to
  // 1, while refused stays at 3 until the ruling.
  await operate('tickets', '买家申请裁决', refused.eventid)
  pass(5 * DAY)
  expect(states()).toEqual([2, 1, 3, 2, 1, 1])
  await operate('tickets', '裁决不退款', refused.eventid)
  expect(states()).toEqual([2, 1, 1, 2, 1, 1])

  // The ruling is final, so the buyer is refunded without a request if the seller never ships.
  expect(bought(refused.id).isrefunds).toBe(0)
  expect(() => request(refused.goodsid)).toThrow('客服已裁决')
  pass(15 * DAY)
  // The orders withdrawn, dropped and closed were never shipped either, but stay at 1. Only the
  // one with a ruling changes to 2 without a request.
  expect(states()).toEqual([2, 1, 2, 2, 1, 1])
  expect(bought(refused.id).ended).toBe('卖家超时未发货')
})

test('a ruling against a refund is final for a parcel that was sent before, but not for a later one', async () => {
  // The extra step of time keeps the shipment and a ruling apart, so it is clear which of them
  // came first.
  const send = (goodsid: number) => {
    call('/market/mine/logistics', { goodsid, express: 'shunfeng', trackno: 'SF404' }, SELLER)
    pass(1)
  }
  const appeal = async (goodsid: number, id: number, ruling?: string) => {
    request(goodsid)
    const eventid = bought(id).eventid!
    call('/hcenter/event/reject', { eventid, data: '已经寄出' }, SELLER)
    call('/hcenter/event/notify', { eventid })
    if (ruling) await operate('tickets', ruling, eventid)
    pass(1)
  }
  const [arrived, missing] = [await sell(), await sell()]
  const orders = [buy(arrived), buy(missing)] as const
  send(arrived)
  await appeal(arrived, orders[0], '裁决不退款')
  // Here the ruling comes before the shipment, so the buyer may complain again about the parcel
  // that follows.
  await appeal(missing, orders[1], '裁决不退款')
  send(missing)
  // Saving the tracking number again doesn't reopen the case.
  send(arrived)
  expect(orders.map((id) => bought(id).isrefunds)).toEqual([0, 1])
  expect(() => request(arrived)).toThrow('客服已裁决')
  await appeal(missing, orders[1])
  const before = money(SELLER)
  pass(15 * DAY)
  expect(orders.map((id) => bought(id).status)).toEqual([1, 3])
  expect(money(SELLER) - before).toBe(38)
})

test('deleting an account withdraws its goods and refunds the bidders', async () => {
  const auction = await sell({ optype: 2 })
  const bid = buy(auction, FAN, { amount: 30 })
  const sold = buy(await sell())
  // The goods in the second order are no longer on sale, so the withdrawal skips them and their
  // payment stays.
  deleteAccount(db.users[SELLER]!)
  expect([bought(bid).status, bought(sold).status]).toEqual([2, 1])
  expect(() => order(auction, HEAD, { amount: 40 })).toThrow('未上架')
})

test('deleting an account removes its name from questions and replies', () => {
  const questions = () => JSON.stringify(call('/market/iask/dolist', { goodsid: 7001 }))
  const { id, nickname } = db.users[FAN]!
  // Without this check, the one after the deletion would also pass if the name had never been
  // there.
  expect(questions()).toContain(nickname)
  deleteAccount(db.users[FAN]!)
  expect(questions()).not.toContain(nickname)
  expect(questions()).toContain(`${id}`)
})
