import { randomInt } from 'node:crypto'
import { DISPUTED, isOpen } from '@/areas/help/ticketRecord'
import { AUCTION, DRAW, FIXED_PRICE, PUBLISHED, WITHDRAWN } from '@/areas/market/marketRecord'
import {
  isStillPaid,
  KIND,
  LOST,
  orderSum,
  PAID,
  REFUNDED,
  REFUNDING,
  WON,
  type OrderRecord,
} from '@/areas/order/orderRecord'
import { DAY } from '@/libs/core/dates'
import { addMoney, priceText } from '@/libs/core/money'
import { USAGE } from '@/state/squareRecord'
import {
  area,
  number,
  refuse,
  refuseAccess,
  text,
  uploadsOf,
  typedText,
  type Body,
} from '../../core/area'
import { onClockTick, seconds } from '../../core/clock'
import { beforeAccountDeletion, nextId } from '../../core/db'
import { parcelOf, receiveParcel, sendParcel } from '../../core/parcels'
import { MARKET_PROJECT } from '../charity/catalogue'
import { recordDonation } from '../charity/donations'
import { giftTo } from '../charity/gifts'
import { agree, findTicket, openDispute, withdraw } from '../help/tickets'
import { requestRefund } from '../order/afterSales'
import { requireSameName } from '../order/basket'
import { notifyUsers, NOTICES, type Event } from '../order/news'
import {
  buildOrder,
  endOrder,
  onOrders,
  ownOrder,
  paidSum,
  sendTo,
  notify,
  type Assignees,
  type Order,
} from '../order/orders'
import { addressText, chosenAddress } from '../user/addresses'
import { creditMoney } from '../user/wallet'
import {
  bidTermsOf,
  findGoods,
  goodsOf,
  isOver,
  market,
  ON_SALE,
  payBack,
  paymentsFor,
  saleObstacle,
  SOLD,
  standingsOf,
  type Goods,
} from './goods'

/** Payment, draws, shipping, receipt and refunds of second-hand goods. */

/**
 * After this number of days, a sent parcel counts as received. A buyer who can't request a refund gets one if the seller
 * hasn't sent the goods, or hasn't decided about a draw, by then.
 */
const EXPIRY = 15
const OWN_GOODS = '/pages/mine/market'

/** Assigns the goods to their buyer and notifies both sides. */
function sell(goods: Goods, buyerid: number) {
  Object.assign(goods, { status: SOLD, buyerid })
  notify(proceedsOf(goods).at(-1)!, 'sold')
  if (goods.optype === FIXED_PRICE) return
  goods.won = seconds()
  notify(paymentOf(goods, buyerid)!, 'won', goods.optype === DRAW ? '被随机选中' : '出价最高')
}

/** Returns the first payment of a user for the goods. */
const paymentOf = (goods: Goods, buyerid: number) =>
  paymentsFor(goods).find(({ userid }) => userid === buyerid)

function paid(order: Order) {
  const goods = goodsOf(order.refid)
  sendTo(order, order.attchs)
  if (goods.optype === FIXED_PRICE) sell(goods, order.userid)
}

/** Draws the winner. Every share has the same chance. */
function draw(goods: Goods) {
  const payments = paymentsFor(goods)
  const shares = payments.flatMap(({ userid, items }) => Array<number>(items[0]!.nums).fill(userid))
  if (!shares.length) refuse('还没有人参与，无法发货')
  const winner = shares[randomInt(shares.length)]!
  sell(goods, winner)
  for (const userid of new Set(shares)) {
    if (userid !== winner) notify(paymentOf(goods, userid)!, 'notDrawn')
  }
}

/** Determines the result of a draw or auction after its end. */
function finish(goods: Goods) {
  const payments = paymentsFor(goods)
  if (!payments.length) return tellUnsold(goods)
  if (goods.optype === AUCTION) {
    sell(goods, standingsOf(goods)[0]!.userid)
    for (const payment of payments) {
      if (!pays(goods, payment)) notify(payment, 'lost', priceText(orderSum(payment)))
    }
  } else if (paidSum(payments) >= goods.amount) draw(goods)
  else awaitDecision(goods, payments.at(-1)!)
}

/** Notifies the seller of an event. */
export function tellSeller(
  { userid, title }: Goods,
  event: 'unsold' | 'blocked' | 'earned',
  more = '',
) {
  notifyUsers(NOTICES[event].assignees, [userid], { order: `「${title}」`, page: OWN_GOODS, more })
}

function tellUnsold(goods: Goods) {
  if (goods.notifiedFor === goods.etime || goods.ischeck !== PUBLISHED) return
  goods.notifiedFor = goods.etime
  tellSeller(goods, 'unsold')
}

/**
 * Waits for the seller's decision about a draw below its minimum amount. Without a decision, the payments are refunded.
 */
function awaitDecision(goods: Goods, payment: Order) {
  if (goods.etime + EXPIRY * DAY <= seconds()) {
    payBack(goods, `卖家${EXPIRY}天内未决定发货`)
    goods.isreject = 1
  } else if (goods.notifiedFor !== goods.etime) {
    goods.notifiedFor = goods.etime
    notify(payment, 'undecided', `${EXPIRY}`)
  }
}

/**
 * Whether a payment goes to the seller. In a draw, all participants pay for the goods; otherwise only the buyer does.
 */
const pays = ({ optype, buyerid }: Goods, { userid }: Order) =>
  optype === DRAW || userid === buyerid

/** Returns the payments that go to the seller. */
export const proceedsOf = (goods: Goods) =>
  paymentsFor(goods).filter((payment) => pays(goods, payment))

/**
 * Returns the seller's task after the end of a sale. If there are several payments, only the newest one causes a
 * notice. A new address is an exception, because the buyer can change it on any payment.
 */
function assignees(order: Order, event: Event): Assignees | undefined {
  const goods = findGoods(order.refid)
  if (!goods || !pays(goods, order) || (goods.status !== SOLD && !isOver(goods))) return undefined
  const speaks =
    event === 'moved' ? goods.status === SOLD : (proceedsOf(goods).at(-1) ?? order) === order
  if (!speaks) return undefined
  const task = goods.sent ? '交易' : '发货'
  return { userids: [goods.userid], order: `「${goods.title}」`, task, page: OWN_GOODS }
}

/** Marks the goods as received and pays the seller. In a charity sale the seller only gets the postage. */
function receive(goods: Goods) {
  const proceeds = proceedsOf(goods)
  const postage = proceeds.map(({ shipfee = 0 }) => shipfee)
  const sum = addMoney(goods.isgysite ? 0 : paidSum(proceeds), ...postage)
  goods.received = true
  if (goods.waybill) receiveParcel(goods.waybill.trackno)
  if (goods.isgysite) {
    const { userid, starid } = goods
    recordDonation({ ...giftTo(MARKET_PROJECT), userid, starid, orders: proceeds })
  }
  if (!sum) return
  creditMoney(goods.userid, sum, `集市出售「${goods.title}」`)
  tellSeller(goods, 'earned', priceText(sum))
}

const isDisputed = (goods: Goods) => proceedsOf(goods).some(({ status }) => status === REFUNDING)

/**
 * Whether the buyer has an open ticket about the sale. After an auction, a ticket is the only way to get a refund if
 * nothing arrives.
 */
const isInQuestion = (goods: Goods) =>
  !!findTicket(
    (ticket) =>
      isOpen(ticket) &&
      ticket.userid === goods.buyerid &&
      paymentsFor(goods).some(({ id }) => id === ticket.orderid),
  )

beforeAccountDeletion(({ id }) => {
  const sale = market.goods.find(
    (goods) =>
      [goods.userid, goods.buyerid].includes(id) &&
      goods.status === SOLD &&
      !goods.received &&
      proceedsOf(goods).length,
  )
  if (sale) refuse(`「${sale.title}」的交易尚未完成，完成后才能注销账号`)
})

/**
 * Returns since when the buyer can't request a refund: since they won the goods, or since customer service refused a
 * refund.
 */
const committedSince = (goods: Goods) => goods.won ?? disputeAbout(goods)?.ruled ?? Infinity

onClockTick(() => {
  for (const goods of market.goods) {
    if (goods.status === ON_SALE && isOver(goods) && !goods.isreject) finish(goods)
    const isDue = goods.sent && !goods.received && goods.sent + EXPIRY * DAY <= seconds()
    if (isDue && proceedsOf(goods).length && !isDisputed(goods) && !isInQuestion(goods)) {
      receive(goods)
    }
    const isForgotten =
      !goods.sent && !goods.received && committedSince(goods) + EXPIRY * DAY <= seconds()
    if (isForgotten)
      for (const order of proceedsOf(goods)) endOrder(order, REFUNDED, '卖家超时未发货')
  }
})

/**
 * Whether customer service has refused a refund. If the seller has sent a parcel since, the buyer can request a refund
 * again, because that parcel may never arrive.
 */
const isRuled = (goods: Goods) => (disputeAbout(goods)?.ruled ?? 0) > goods.sent

/**
 * Whether the buyer can get a refund: at a fixed price until they have received the goods or customer service has
 * refused a refund, in a draw until it has a winner, and in an auction only if they have lost.
 */
function isRefundable(order: Order, goods: Goods): boolean {
  if (goods.optype === FIXED_PRICE) {
    return !goods.received && !isRuled(goods) && isStillPaid(order)
  }
  if (order.status !== PAID) return false
  return goods.optype === DRAW
    ? goods.status === ON_SALE
    : goods.status === SOLD && order.userid !== goods.buyerid
}

/** Returns the result of a draw or auction for a buyer, or 0 before its end. */
function resultOf({ status, userid }: Order, { optype, status: sale, buyerid }: Goods): number {
  if (optype === FIXED_PRICE || sale !== SOLD || status !== PAID) return 0
  return userid === buyerid ? WON : LOST
}

/** Returns the state of the goods for the buyer of an order. */
function shown(order: Order): Partial<OrderRecord> {
  const goods = findGoods(order.refid)
  if (!goods) return {}
  const { optype, buyerid, waybill, received } = goods
  const isTheirs = order.userid === buyerid && isStillPaid(order)
  const parcel = isTheirs && waybill ? parcelOf(waybill.trackno) : undefined
  return {
    isoptype: optype,
    isaward: resultOf(order, goods),
    shipstatus: !isTheirs ? 0 : received ? 2 : parcel ? 1 : 0,
    logistics: parcel ? [parcel] : [],
    isrefunds: isRefundable(order, goods) ? 1 : 0,
  }
}

/** Returns the newest dispute about the goods. */
export const disputeAbout = ({ id }: Goods) =>
  findTicket(({ reftype, refid }) => reftype === DISPUTED.GOODS && refid === id)

/**
 * Returns the pieces and the price of a payment. The request sets only the number of shares or the bid; other prices
 * come from the service.
 */
function purchase(goods: Goods, { nsize, amount, title }: Body, userid: number) {
  const obstacle = saleObstacle(goods, userid)
  if (obstacle) refuse(obstacle)
  requireSameName(goods.title, title)
  if (goods.optype === FIXED_PRICE) return { nums: 1, amount: goods.amount }
  if (goods.optype === DRAW) {
    const nums = number(nsize)
    if (!Number.isInteger(nums) || nums < 1 || nums > 9999) refuse('请选择数量')
    return { nums, amount: nums }
  }
  const bid = number(amount)
  const { amount: least, paiedAmount } = bidTermsOf(goods, userid)
  const raise = paiedAmount ? bid : addMoney(bid, -goods.amount)
  if (!Number.isInteger(raise) || raise < 0) refuse('请输入本次出价金额')
  if (bid <= least) refuse(`当前出价不能少于${least}元`)
  return { nums: 1, amount: bid }
}

/** Returns the star in whose name the price is donated, or 0 if the seller gets it. */
const beneficiaryOf = ({ isgysite, starid }: Goods) => (isgysite ? starid : 0)

const postageOf = ({ optype, postfee }: Goods) => (optype === FIXED_PRICE ? postfee : 0)

onOrders(KIND.MARKET, {
  requirePayable({ refid, userid, items, shipfee, title, starid }) {
    const goods = goodsOf(refid)
    const { nums: nsize, amount } = items[0]!
    const now = purchase(goods, { nsize, amount, title }, userid)
    const isSame = now.amount === amount && postageOf(goods) === shipfee
    if (!isSame) refuse('价格有变动，请重新购买')
    if (starid !== beneficiaryOf(goods)) refuse('公益捐赠有变动，请重新购买')
  },
  paid,
  refunded(order) {
    const goods = findGoods(order.refid)
    if (goods?.received && proceedsOf(goods).includes(order)) refuse('货款已转出，无法退款')
  },
  moved: (order, to) => sendTo(order, addressText(to)),
  assignees,
  shown,
})

/** Returns goods of the user. Refuses goods of other sellers. */
export function ownGoods(userid: number, id: unknown): Goods {
  const goods = goodsOf(number(id))
  return goods.userid === userid ? goods : refuseAccess()
}

/** Refuses changes after somebody has paid. */
export function requireUntouched(goods: Goods) {
  if (goods.status === SOLD || paymentsFor(goods).length) refuse('已有人付款，无法修改')
}

function takeDown(goods: Goods) {
  requireUntouched(goods)
  // Withdrawn goods can return without a review, so blocked ones must not be withdrawn.
  if (goods.ischeck !== PUBLISHED) refuse('该宝贝未上架')
  goods.ischeck = WITHDRAWN
}

/** Returns the order with which the user has bought or won the goods. */
function boughtOrder(userid: number, id: unknown): Order {
  const goods = goodsOf(number(id))
  const order = paymentOf(goods, userid)
  return order && goods.buyerid === userid ? order : refuse('您没有购买该宝贝')
}

area({
  '/market/mine/build': (call) => {
    const { me, body } = call
    const goods = goodsOf(number(body.goodsid))
    const { nums, amount } = purchase(goods, body, me.id)
    const address = chosenAddress(call)
    const { id: itemid, idstr, title, ads } = goods
    return buildOrder(call, {
      optype: KIND.MARKET,
      title,
      usage: USAGE.MARKET,
      postage: postageOf(goods),
      refid: itemid,
      starid: beneficiaryOf(goods),
      items: [{ id: nextId('orderLine'), itemid, idstr, name: title, ads, nums, amount }],
      address,
    })
  },

  '/market/mine/status': ({ me, body }) => {
    if (number(body.status) === 1) return takeDown(ownGoods(me.id, body.goodsid))
    const order = boughtOrder(me.id, body.goodsid)
    const goods = goodsOf(order.refid)
    if (order.status !== PAID) refuse('该订单正在退款中')
    if (goods.received) refuse('您已确认收货')
    receive(goods)
  },

  '/market/mine/sentSatus': ({ me, body }) => {
    const goods = ownGoods(me.id, body.goodsid)
    if (goods.optype !== DRAW || goods.status === SOLD || !isOver(goods) || goods.isreject) {
      refuse('当前无法处理该宝贝')
    }
    if (number(body.status) === 2) draw(goods)
    else payBack(goods)
    goods.isreject = number(body.status) === 2 ? 2 : 1
  },

  '/market/mine/logistics': ({ me, body }) => {
    const goods = ownGoods(me.id, body.goodsid)
    if (goods.status !== SOLD || !proceedsOf(goods).length) refuse('该宝贝还没有买家')
    if (goods.received) refuse('买家已确认收货')
    if (isDisputed(goods)) refuse('买家正在申请退款，请先处理')
    const expressco = text(body.express)
    const trackno = typedText(body.trackno, 40)
    const express = sendParcel(expressco, trackno)
    // Saving the same number again is not another parcel.
    const sent = goods.waybill?.trackno === trackno ? goods.sent : seconds()
    Object.assign(goods, { waybill: { express, expressco, trackno }, sent })
    notify(paymentOf(goods, goods.buyerid)!, 'shipped', express)
  },

  '/market/mine/refund': ({ me, body }) => {
    const order = boughtOrder(me.id, body.goodsid)
    const goods = goodsOf(order.refid)
    if (order.status === REFUNDING) refuse('您已申请退款，请等待处理')
    if (isRuled(goods)) refuse('客服已裁决，无法再次申请退款')
    if (goods.optype !== FIXED_PRICE || !isRefundable(order, goods)) refuse('该订单无法申请退款')
    const title = text(body.title)
    const data = typedText(body.data, 1000)
    if (!title) refuse('请选择退款理由')
    if (!data) refuse('请填写您的退款理由描述')
    const attchs = uploadsOf(body.thumbs)
    const parties = { userid: me.id, refuserid: goods.userid }
    const about = { reftype: DISPUTED.GOODS, refid: goods.id, orderid: order.id } as const
    const { id: eventid } = openDispute({ ...about, ...parties, title, data, attchs })
    requestRefund(order, title, { status: REFUNDING, eventid })
  },

  '/market/mine/drawback': ({ me, body }) => {
    const dispute = disputeAbout(ownGoods(me.id, body.goodsid))
    agree(dispute ?? refuse('没有需要处理的退款'))
  },

  '/market/mine/cancelRefunds': (call) => {
    const order = ownOrder(call)
    const dispute = findTicket(({ id }) => id === order.eventid)
    if (order.optype !== KIND.MARKET || order.status !== REFUNDING || !dispute)
      refuse('没有可撤销的退款')
    withdraw(dispute)
  },

  '/market/mine/refundsDirect': (call) => {
    const order = ownOrder(call)
    const goods = order.optype === KIND.MARKET ? goodsOf(order.refid) : refuse('该订单无法退款')
    if (goods.optype === FIXED_PRICE || !isRefundable(order, goods)) refuse('该订单无法退款')
    endOrder(order, REFUNDED)
  },
})
