import {
  KIND,
  CLOSED,
  endOf,
  IN_REVIEW,
  isPaid,
  MOST_SUM,
  ORDER_PAGES,
  orderSum,
  PAID,
  REFUNDED,
  UNPAID,
  type OrderLine,
  type OrderRecord,
  type RemarkField,
} from '@/areas/order/orderRecord'
import { IdolsPayType, PayType } from '@/libs/constants'
import { dateStr, DAY } from '@/libs/core/dates'
import { addMoney, priceText, timesMoney, toCents } from '@/libs/core/money'
import type { Usage } from '@/state/squareRecord'
import type { Address } from '@/state/userRecord'
import { number, Refusal, refuse, text, wordsOf, type Body, type Call } from '../../core/area'
import { onTime, seconds } from '../../core/clock'
import { nextId, records } from '../../core/db'
import { parcelOf } from '../../core/parcels'
import { deductionBy, holdCard, onHeldCards, releaseCard, useUpCard } from '../plaza/cards'
import { addressText } from '../user/addresses'
import { notifyUsers, NEWS, type Event, type News } from './news'
import { orderNumber } from './orderNumber'
import { sampleOrders } from './samples'

/**
 * The one table of orders, of every kind: how they are built, paid and ended. Areas find and change orders
 * by these functions, and say with `onOrders` what follows from them.
 */

export interface StoredOrder extends OrderRecord {
  /** Why the buyer wants the money back, while nobody has decided about it. */
  refund?: string
  /** Paid like any other, but no order that its buyer finds in a list: the balance of a deposit, a fee. */
  unlisted?: boolean
  /** What the area of the order wants to know later. */
  note?: Record<string, unknown>
  /** When it ends by itself if nobody has paid. */
  until?: number
  /** Its money came when it was closed already, and went back. For all but its buyer it was never paid. */
  late?: boolean
  /** Its buyer sees it no more, unless money still comes for it. */
  deleted?: boolean
}

export type Order = Readonly<StoredOrder>

/** What an area does about orders. Each may refuse, and then nothing happens. */
interface Effects {
  /** May it still be paid? Asked by the rules of the first payment, as long as nobody has paid. */
  payable: (order: Order) => void
  paid: (order: Order) => void
  /** It was never paid, and will not be: what it held is free again. */
  closed: (order: Order) => void
  /** The buyer has the money back, and everything that the payment moved moves back. */
  refunded: (order: Order) => void
  /** The parcel is to go elsewhere. */
  moved: (order: Order, to: Address) => void
  /** The request for a refund has ended, and the order goes on. */
  resumed: (order: Order) => void
}

/** Who sends, works or decides for a buyer. They are told what they have to do, and when they stop. */
export interface Assignees {
  userids: number[]
  /** What they call the order. */
  order: string
  /** What they do for it, as a verb. */
  task: string
  /** Where they do it. */
  page: string
}

interface Interest extends Partial<Effects> {
  optype: number
  /** Which orders of the kind, when several features share it: those of all funding projects are 5. */
  about?: (order: Order) => boolean
  /** What it costs to send the parcel somewhere, where that makes a difference. */
  freight?: (order: Order, to: Address) => number
  /** Nobody, where staff do everything. */
  assignees?: (order: Order, event: Event) => Assignees | undefined
  /** The order for which these pay a part, such as the balance of a deposit. */
  wholeOf?: (order: Order) => Order | undefined
  /** What buyers are told beside the order itself, worked out when they look. */
  shown?: (order: Order) => Partial<OrderRecord>
}

const interests: Interest[] = []

/** Tells what an area does about the orders of a kind. Several areas can do something about the same. */
export const onOrders = (optype: number, interest: Omit<Interest, 'optype'>) =>
  void interests.push({ optype, ...interest })

export const interestsIn = (order: Order) =>
  interests.filter(({ optype, about }) => optype === order.optype && (!about || about(order)))

export const runEffects = (order: Order, event: Exclude<keyof Effects, 'moved'>) =>
  interestsIn(order).forEach((interest) => interest[event]?.(order))

/** How an order stands for its buyer. */
export const statusOf = ({ status, late }: Order) => (late ? REFUNDED : status)

/** An order as its buyer gets it. */
export function asShown(order: Order): OrderRecord {
  const { note: _, until: __, late: ___, deleted: ____, unlisted, ...sent } = order
  const logistics = order.logistics?.map((parcel) => ({ ...parcel, ...parcelOf(parcel.trackno) }))
  const told = interestsIn(order).map(({ shown }) => shown?.(order))
  const now = { status: statusOf(order), ...(logistics && { logistics }) }
  return Object.assign(sent, now, unlisted && { id: -1 }, ...told)
}

interface Charge {
  orderid: number
  channel: string
  /** Its money has come, and everything that follows from it was done. */
  redeemed?: boolean
}

const newestFirst = (one: Order, other: Order) => other.stime - one.stime

const kept = records(() => {
  const table = sampleOrders().sort(newestFirst)
  return {
    /** The newest first. */
    table,
    ids: new Map(table.map((order) => [order.id, order])),
    /** The orders by their kind, as far as somebody has asked since the last one came or went. */
    kinds: new Map<number, Order[]>(),
    /** What the payment provider was given, by its text. Each charge pays one order once. */
    charges: new Map<string, Charge>(),
  }
})

/* Finding orders. */

export const findOrders = (wanted: (order: Order) => boolean): Order[] => kept.table.filter(wanted)

/** The orders of a kind, the newest first. */
export function ordersOfKind(optype: number): readonly Order[] {
  const found = kept.kinds.get(optype) ?? findOrders((order) => order.optype === optype)
  kept.kinds.set(optype, found)
  return found
}

export const findOrder = (id: number): Order | undefined => kept.ids.get(id)

export const isListed = ({ unlisted, deleted }: Order) => !unlisted && !deleted

/** An order of the caller; nobody sees those of others. */
export function ownOrder({ me, body }: Call, id = number(body.id ?? body.orderid)): Order {
  const order = findOrder(id)
  return order && order.userid === me.id && isListed(order) ? order : refuse('订单不存在')
}

/** What orders bring to whom they go, without postage: what a card took off is not their loss. */
export const paidSum = (orders: readonly Order[]): number =>
  addMoney(...orders.flatMap(({ items }) => items.map(({ amount }) => amount)))

/** What a user has given to the funding projects for a star. */
export const supportOf = (userid: number, starid: number): number =>
  addMoney(
    ...ordersOfKind(KIND.FUNDING)
      .filter((order) => order.userid === userid && order.starid === starid)
      .filter((order) => isPaid(order) && order.status !== REFUNDED)
      .map(orderSum),
  )

/** Notes something on an order. What becomes of its money has functions of its own. */
export function changeOrder(order: Order, fields: Partial<StoredOrder>) {
  Object.assign(order, fields)
}

/** For sample data: an order was built so long ago, and stands behind all that came after it. */
export function predate(order: Order, fields: Partial<StoredOrder> & { stime: number }) {
  changeOrder(order, fields)
  kept.table.sort(newestFirst)
  kept.kinds.delete(order.optype)
}

/** However often somebody has paid for one thing, it goes where they have said last. */
export function sendTo({ optype, refid, userid }: Order, attchs?: string) {
  for (const order of ordersOfKind(optype)) {
    if (order.refid === refid && order.userid === userid && isPaid(order)) {
      changeOrder(order, { attchs })
    }
  }
}

/* Building and paying. */

/** So long an order waits for its money, and holds what it is for. */
const TERM = DAY

const timeText = (time: number) => dateStr(time, 'Y-m-d h:i:s')

/** The channels that a payment provider serves, by the code that the app sends. */
const PROVIDERS = new Set(
  [...PayType.app, ...IdolsPayType.app].map(({ channel, id }) => `${id}/${channel}`),
)
const TRANSFER = '4/transfer'
/** The kinds whose pages offer a transfer. */
const BY_TRANSFER: number[] = [KIND.CUSTOM, KIND.RESOURCE, KIND.CHARITY]
/** Out of what a project of the buyer's fan station raised. */
const FUNDS = '8/prjpay'

let takeFunds: (call: Call, order: Order) => void

/** Tells how an order is paid from the funds of a station; what takes them may refuse. */
export const onFunds = (take: typeof takeFunds) => void (takeFunds = take)

/** The id of an order to come, for what must be held for it before it is built. */
export const newOrderId = () => nextId('order', 500001)

interface Purchase {
  id?: number
  optype: number
  title: string
  /** Lines with the prices of the service's own records. */
  items: OrderLine[]
  /** Where a discount card must be good for; without it none is taken. */
  usage?: Usage
  postage?: number
  /** What comes on top of the price: a guarantee. */
  premoney?: number
  /** What a payment provider costs on top, as a part of what is left after the card. */
  feeRatio?: number
  refid?: number
  starid?: number
  yyaid?: number
  isrefunds?: number
  /** Where the parcel goes. */
  address?: Address
  /** What the seller wants to know, with the buyer's words. */
  remarks?: RemarkField[]
  /** What the buyer says, where the order itself doesn't have it. */
  remark?: string
  unlisted?: boolean
  /** The first order of a wish, on one that pays on top. */
  prepaidorderid?: number
  /** Stations may pay it from their funds: it is for their star, and never becomes somebody's own. */
  funds?: boolean
  note?: Record<string, unknown>
}

/** The provider takes no money any more for what it was given for an order. */
function voidCharges({ id }: Order) {
  for (const [code, { orderid }] of kept.charges) if (orderid === id) kept.charges.delete(code)
}

/** A fresh charge for an order, in the place of any other one. */
function charge(order: Order, channel: string) {
  voidCharges(order)
  const code = crypto.randomUUID()
  kept.charges.set(code, { orderid: order.id, channel })
  return { charge: code, ordersn: order.ordersn }
}

/** What the payer was shown is what they pay, or nothing. */
const hasChanged = ({ payable }: Body, amount: number) =>
  payable !== undefined && toCents(number(payable)) !== toCents(amount)
const PRICE_CHANGED = '价格有变动，请确认后重新付款'

/** Somebody may still pay it. What a station pays from its funds waits for the withdrawal instead. */
export const awaitsPayer = ({ status, channel }: Order) => status === UNPAID && channel !== 'prjpay'

/** The buyer of an order has begun anew: with it goes what it held. */
export const giveUp = (order: Order) => endOrder(order, CLOSED, '您已重新下单')

/** What somebody wants to have: for other days, or with other words, it is something else. */
function wishIn({ userid, optype, title, prepaidorderid, remark, remarks, items }: Order) {
  const things = items.map((line) => [line.itemid, line.reserve, line.remark].join())
  const about = [userid, optype, title, prepaidorderid, remark, remarks]
  return JSON.stringify([...about, ...new Set(things.sort())])
}

/** Who cancels a payment and orders the same again gives the first order up. */
function giveUpFirst(order: Order) {
  if (order.unlisted) return
  const wish = wishIn(order)
  findOrders((first) => awaitsPayer(first) && wishIn(first) === wish).forEach(giveUp)
}

/** The buyer has ordered some lines of an unpaid order anew. The others can still be paid, without its card. */
export function keepOthers(order: Order, isAnew: (line: OrderLine) => boolean) {
  const items = order.items.filter((line) => !isAnew(line))
  if (!items.length) return giveUp(order)
  voidCharges(order)
  releaseCard(`order/${order.id}`)
  const amount = addMoney(order.shipfee ?? 0, ...items.map((line) => line.amount))
  changeOrder(order, { items, amount, discount: 0 })
}

/** How a call pays, as `PROVIDERS` has it. */
const wayIn = ({ paytype, channel }: Body) => `${number(paytype)}/${text(channel)}`

/** How somebody pays: at a provider, by a transfer, or out of the funds of their station. */
function wayOf(body: Body, { optype, funds }: Purchase) {
  const way = wayIn(body)
  const isFunded = !!funds && way === FUNDS
  const isTransfer = way === TRANSFER && BY_TRANSFER.includes(optype)
  if (!PROVIDERS.has(way) && !isTransfer && !isFunded) refuse('不支持该支付方式')
  return { isFunded, isTransfer }
}

/** Staff make nothing of a transfer without its screenshot. */
function demandScreenshot({ eftimg, serialno }: Body) {
  if (!text(eftimg) || !text(serialno)) refuse('请上传转账截图')
}

/** Builds an order at the service's prices and answers with what the payment provider needs. */
export function buildOrder(call: Call, purchase: Purchase) {
  const { me, body } = call
  const { id = newOrderId(), items, usage = 0, postage = 0, feeRatio = 0, ...more } = purchase
  const { address, remarks, premoney = 0, funds: _, ...plain } = more
  const { isFunded, isTransfer } = wayOf(body, purchase)
  if (!items.length) refuse('没有要支付的物品')
  const total = addMoney(postage, ...items.map(({ amount }) => amount))
  // A sum that is no number is none, either.
  if (!(total < MOST_SUM)) refuse('订单金额不正确')
  if (isTransfer) demandScreenshot(body)
  const remark = wordsOf(body.remark)

  const cardid = usage ? number(body.vcardid) : 0
  const off = deductionBy(cardid, { userid: me.id, usage, amount: total })
  const due = Math.max(addMoney(total, -off), 0.01)
  const amount = isFunded || isTransfer ? due : addMoney(due, timesMoney(due, feeRatio))
  const stime = seconds()
  const order: StoredOrder = {
    id,
    ordersn: orderNumber(stime),
    status: isTransfer ? IN_REVIEW : UNPAID,
    amount,
    // To the cent what is missing in the sum.
    discount: addMoney(total, -due),
    premoney,
    channel: text(body.channel),
    stime,
    until: stime + TERM,
    addtime: timeText(stime),
    paytime: '',
    userid: me.id,
    refid: 0,
    starid: 0,
    yyaid: 0,
    issegs: 0,
    remark,
    items,
    shipfee: postage,
    ...(address && { attchs: addressText(address), shipstatus: 0, logistics: [] }),
    ...(remarks && { remarks: JSON.stringify(remarks) }),
    ...plain,
  }
  if (hasChanged(body, orderSum(order))) refuse(PRICE_CHANGED)
  if (isFunded) takeFunds(call, order)
  // Nothing refuses it any more: what the buyer has left unpaid for it can go.
  giveUpFirst(order)
  holdCard(cardid, `order/${id}`)
  kept.table.unshift(order)
  kept.ids.set(order.id, order)
  kept.kinds.delete(order.optype)
  return isTransfer || isFunded ? { ordersn: order.ordersn } : charge(order, order.channel)
}

/** An order of the caller that waits for its money. Who pays from funds has asked for it already. */
function unpaidOrder(call: Call): Order {
  const order = ownOrder(call)
  const end = endOf(order)
  if (end) refuse(end)
  if (order.status !== UNPAID) refuse('该订单无需支付')
  if (order.channel === 'prjpay') refuse('提现审核通过后自动完成付款')
  const obstacle = obstacleTo(order)
  if (!obstacle) return order
  // The buyer looks at it again at once.
  endOrder(order, CLOSED, obstacle)
  return refuse(obstacle)
}

/** Gives a fresh charge for an order that is still unpaid. */
export function payAgain(call: Call) {
  const order = unpaidOrder(call)
  if (!PROVIDERS.has(wayIn(call.body))) refuse('不支持该支付方式')
  if (hasChanged(call.body, orderSum(order))) refuse(PRICE_CHANGED)
  return charge(order, text(call.body.channel))
}

/** Pays an unpaid order by the screenshot of a transfer, which staff then look at. */
export function payByTransfer(call: Call) {
  const order = unpaidOrder(call)
  if (!BY_TRANSFER.includes(order.optype)) refuse('不支持该支付方式')
  demandScreenshot(call.body)
  voidCharges(order)
  changeOrder(order, { status: IN_REVIEW, channel: 'transfer' })
}

/** Why an order can't be paid any more. */
function obstacleTo(order: Order): string | undefined {
  try {
    runEffects(order, 'payable')
  } catch (refusal) {
    if (refusal instanceof Refusal) return refusal.msg
    throw refusal
  }
}

/** What can't be paid any more is closed: its time has run out, or the world went on. */
onTime(() => {
  for (const order of findOrders(({ status }) => status === UNPAID)) {
    const isLate = awaitsPayer(order) && order.until !== undefined && order.until <= seconds()
    const why = isLate ? '超时未付款' : obstacleTo(order)
    if (why) endOrder(order, CLOSED, why)
  }
})

/** Staff could make nothing of a transfer: its buyer has time to pay again. */
export function reopenOrder(order: Order) {
  changeOrder(order, { status: UNPAID, until: seconds() + TERM })
  notify(order, 'notFound')
}

/** The money has come on another way than through a provider, which has none to take any more. */
export function confirmPayment(order: Order) {
  voidCharges(order)
  complete(order)
}

/**
 * The money has come, and the order is paid with everything that follows from it. What can't be had any more
 * is closed, and its money goes back.
 */
function complete(order: Order) {
  const why = endOf(order) || obstacleTo(order)
  if (why) {
    endOrder(order, CLOSED, why)
    changeOrder(order, { late: true, deleted: false })
    return notify(order, 'refunded', endOf({ ...order, status: REFUNDED }))
  }
  changeOrder(order, { status: PAID, paytime: timeText(seconds()) })
  useUpCard(`order/${order.id}`)
  runEffects(order, 'paid')
  notify(order, 'paid')
}

const orderOf = (code: string) => findOrder(kept.charges.get(code)?.orderid ?? 0)

/** What a charge is for; only the payment provider asks. */
export function chargedOrder(code: string): Order | undefined {
  const order = orderOf(code)
  return order?.status === UNPAID ? order : undefined
}

/**
 * The provider has the money, and may say so more than once. Gives whether the order is paid. For a charge that
 * was taken back it takes none.
 */
export function redeem(code: string): boolean {
  const order = orderOf(code)
  const given = kept.charges.get(code)
  if (!order || !given) return false
  if (!given.redeemed) {
    given.redeemed = true
    changeOrder(order, { channel: given.channel })
    complete(order)
  }
  return isPaid(order)
}

/* Ending. */

/** Where the buyer of an order finds it. */
export function orderLink({ id, issegs, optype, unlisted, yyaid }: Order): string {
  const page = ORDER_PAGES[optype]!
  if (!unlisted) return `${page}?id=${id}&issegs=${issegs}`
  // A payment into a project has no order of its own to show.
  return yyaid ? `/pages/idols/detail?id=${yyaid}` : page
}

/** Tells everybody concerned what has happened to an order, in the words of `NEWS`; `more` fills these in. */
export function notify(order: Order, event: Event, more = '') {
  const { buyer, assignees }: News = NEWS[event]
  const { id, issegs, eventid = 0, title } = order
  const facts = { id, issegs, eventid, more, order: `「${title}」`, page: orderLink(order) }
  if (buyer) notifyUsers(buyer, [order.userid], facts)
  // For all but its buyer it was never paid.
  if (!assignees || order.late) return
  for (const interest of interestsIn(order)) {
    const { userids = [], ...about } = interest.assignees?.(order, event) ?? {}
    notifyUsers(assignees, userids, { ...about, more })
  }
}

type End = typeof CLOSED | typeof REFUNDED

/**
 * Closes an order that was not paid, or pays its buyer back; `ended` says why. Its card is free again if it was
 * not used up. What has ended ends once.
 */
export function endOrder(order: Order, status: End, ended?: string) {
  if (!endWithoutNotice(order, status, ended) || status !== REFUNDED) return
  const [whole] = interestsIn(order).flatMap(({ wholeOf }) => wholeOf?.(order) ?? [])
  if (whole) notify(whole, 'balanceBack', priceText(orderSum(order)))
  else notify(order, 'refunded', endOf(order))
}

/** Ends a payment together with the order that it belongs to. The buyer gets one notice, about the order. */
export function endWithoutNotice(order: Order, status: End, ended?: string): boolean {
  if (order.status === CLOSED || order.status === REFUNDED) return false
  runEffects(order, status === REFUNDED ? 'refunded' : 'closed')
  releaseCard(`order/${order.id}`)
  changeOrder(order, { status, refund: undefined, ended })
  return true
}

/** Who uses a card elsewhere gives up the order that held it, unless its money is on the way. */
onHeldCards((use) => {
  const order = kept.table.find(({ id, status }) => status === UNPAID && use === `order/${id}`)
  return order && order.channel !== 'prjpay'
    ? () => endOrder(order, CLOSED, '技能卡已用于其他付款')
    : undefined
})

/** Removes an order that was never paid. */
export function deleteOrder(call: Call) {
  const [id] = text(call.body.s).split(';')
  const order = ownOrder(call, number(id))
  if (order.status !== UNPAID && order.status !== CLOSED) refuse('该订单无法删除')
  endOrder(order, CLOSED, '您已删除该订单')
  changeOrder(order, { deleted: true })
}
