import {
  KIND,
  CLOSED,
  closingReason,
  IN_REVIEW,
  isPaid,
  isStillPaid,
  MOST_REMARK,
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
import { addMoney, timesMoney, toCents } from '@/libs/core/money'
import type { Usage } from '@/state/squareRecord'
import type { Address } from '@/state/userRecord'
import { number, Refusal, refuse, text, typedText, type Body, type Call } from '../../core/area'
import { onClockTick, seconds } from '../../core/clock'
import { nextId, records } from '../../core/db'
import { parcelOf } from '../../core/parcels'
import { deductionBy, holdCard, onHeldCards, releaseCard, useUpCard } from '../plaza/cards'
import { addressText } from '../user/addresses'
import { notifyUsers, NOTICES, type Event, type News } from './news'
import { orderNumber } from './orderNumber'
import { sampleOrders } from './samples'

/**
 * All orders of all kinds are in one table, with the functions that create, pay and end them. Areas find and change
 * their orders through these functions, and react to events with `onOrders`.
 */

export interface StoredOrder extends OrderRecord {
  /** The buyer's reason for a refund request, until it is decided. */
  refund?: string
  /** Not shown in the buyer's list of orders, such as the balance of a deposit or a fee. */
  unlisted?: boolean
  /** Additional data of the order's area. */
  note?: Record<string, unknown>
  /** The time when the order is closed if it is still unpaid. */
  until?: number
  /** The payment arrived after the order was closed, and was refunded. Only the buyer sees that it was ever paid. */
  late?: boolean
  /** Deleted by its buyer. It is shown again if a payment still arrives. */
  deleted?: boolean
}

export type Order = Readonly<StoredOrder>

/** Reactions of an area to events of its orders. Each may refuse, and then nothing changes. */
interface Effects {
  /**
   * Refuses if the order can no longer be paid. Applies the same rules as the first payment, until the order is paid.
   */
  requirePayable: (order: Order) => void
  paid: (order: Order) => void
  /** The order was closed without payment. Releases everything that it had reserved. */
  closed: (order: Order) => void
  /** The buyer got the money back. Reverses everything that the payment had changed. */
  refunded: (order: Order) => void
  /** The buyer has changed the address. */
  moved: (order: Order, to: Address) => void
  /** A refund request has ended without a refund. */
  resumed: (order: Order) => void
}

/** The users who ship, work or decide for a buyer. They are notified when they have to start and to stop. */
export interface Assignees {
  userids: number[]
  /** The assignees' name for the order. */
  order: string
  /** Their work, as a verb. */
  task: string
  /** The page where they do it. */
  page: string
}

interface Interest extends Partial<Effects> {
  optype: number
  /** Selects some orders of the kind. Several features share a kind: all orders of funding projects have kind 5. */
  about?: (order: Order) => boolean
  /** Postage to an address, if it depends on the address. */
  freight?: (order: Order, to: Address) => number
  /** Undefined if staff do everything. */
  assignees?: (order: Order, event: Event) => Assignees | undefined
  /** Additional fields for the buyer, computed on each request. */
  shown?: (order: Order) => Partial<OrderRecord>
}

const interests: Interest[] = []

/** Registers an area's reactions to orders of a kind. Several areas can react to the same order. */
export const onOrders = (optype: number, interest: Omit<Interest, 'optype'>) =>
  void interests.push({ optype, ...interest })

export const interestsIn = (order: Order) =>
  interests.filter(({ optype, about }) => optype === order.optype && (!about || about(order)))

export const runEffects = (order: Order, event: Exclude<keyof Effects, 'moved'>) =>
  interestsIn(order).forEach((interest) => interest[event]?.(order))

/** The status that the buyer sees. */
export const statusOf = ({ status, late }: Order) => (late ? REFUNDED : status)

/** Returns an order as its buyer sees it. */
export function toBuyerView(order: Order): OrderRecord {
  const { note: _, until: __, late: ___, deleted: ____, unlisted, ...sent } = order
  const logistics = order.logistics?.map((parcel) => ({ ...parcel, ...parcelOf(parcel.trackno) }))
  const additions = interestsIn(order).map(({ shown }) => shown?.(order))
  const now = { status: statusOf(order), ...(logistics && { logistics }) }
  return Object.assign(sent, now, unlisted && { id: -1 }, ...additions)
}

interface Charge {
  orderid: number
  channel: string
  /** The payment has arrived and was processed. */
  redeemed?: boolean
}

const newestFirst = (one: Order, other: Order) => other.stime - one.stime

const kept = records(() => {
  const table = sampleOrders().sort(newestFirst)
  return {
    /** All orders, the newest first. */
    table,
    ids: new Map(table.map((order) => [order.id, order])),
    /** Cached orders by kind. An entry is deleted when an order of its kind is added or moved. */
    kinds: new Map<number, Order[]>(),
    /** Charges by the code that the payment provider gets. Each charge pays one order once. */
    charges: new Map<string, Charge>(),
  }
})

/* Finding orders. */

export const findOrders = (wanted: (order: Order) => boolean): Order[] => kept.table.filter(wanted)

/** Returns the orders of a kind, the newest first. */
export function ordersOfKind(optype: number): readonly Order[] {
  const found = kept.kinds.get(optype) ?? findOrders((order) => order.optype === optype)
  kept.kinds.set(optype, found)
  return found
}

export const findOrder = (id: number): Order | undefined => kept.ids.get(id)

export const isListed = ({ unlisted, deleted }: Order) => !unlisted && !deleted

/** Returns an order of the current user. Refuses orders of other users. */
export function ownOrder({ me, body }: Call, id = number(body.id ?? body.orderid)): Order {
  const order = findOrder(id)
  return order && order.userid === me.id && isListed(order) ? order : refuse('订单不存在')
}

/** Sums up what the recipients of the payments get, without postage. Discount cards don't reduce it. */
export const paidSum = (orders: readonly Order[]): number =>
  addMoney(...orders.flatMap(({ items }) => items.map(({ amount }) => amount)))

/** Returns how much a user has given to the funding projects for a star. */
export const supportOf = (userid: number, starid: number): number =>
  addMoney(
    ...ordersOfKind(KIND.FUNDING)
      .filter((order) => order.userid === userid && order.starid === starid)
      .filter(isStillPaid)
      .map(orderSum),
  )

/** Changes fields of an order. For payments and refunds, use `confirmPayment`, `endOrder` and the others. */
export function changeOrder(order: Order, fields: Partial<StoredOrder>) {
  Object.assign(order, fields)
}

/** Moves an order to an earlier date, for sample data. */
export function predate(order: Order, fields: Partial<StoredOrder> & { stime: number }) {
  changeOrder(order, fields)
  kept.table.sort(newestFirst)
  kept.kinds.delete(order.optype)
}

/**
 * Sets the address of all the buyer's payments for the same thing: it gets only one parcel, sent to the latest address.
 */
export function sendTo({ optype, refid, userid }: Order, attchs?: string) {
  for (const order of ordersOfKind(optype)) {
    if (order.refid === refid && order.userid === userid && isPaid(order)) {
      changeOrder(order, { attchs })
    }
  }
}

/* Creating and paying orders. */

/** An unpaid order is closed after this time and releases what it had reserved. */
const TERM = DAY

const timeText = (time: number) => dateStr(time, 'Y-m-d h:i:s')

/** Channels of the payment providers, as `paytype/channel`. */
const PROVIDERS = new Set(
  [...PayType.app, ...IdolsPayType.app].map(({ channel, id }) => `${id}/${channel}`),
)
const TRANSFER = '4/transfer'
/** Kinds of orders whose pages offer a bank transfer. */
const BY_TRANSFER: number[] = [KIND.CUSTOM, KIND.RESOURCE, KIND.CHARITY]
/** Payment from the funds of a project of the buyer's fan station. */
const FUNDS = '8/prjpay'

let takeFunds: (call: Call, order: Order) => void

/** Registers how an order is paid from the funds of a station. The handler may refuse. */
export const onFunds = (take: typeof takeFunds) => void (takeFunds = take)

/** Reserves an id, for areas that reserve something before they create the order. */
export const newOrderId = () => nextId('order', 500001)

interface Purchase {
  id?: number
  optype: number
  title: string
  /** The lines, with prices from the service's own records. */
  items: OrderLine[]
  /** Decides which discount cards are valid. Without it, none is accepted. */
  usage?: Usage
  postage?: number
  /** The price of the guarantee. */
  premoney?: number
  /** The payment provider's fee, as a fraction of the price after the discount. */
  feeRatio?: number
  refid?: number
  starid?: number
  yyaid?: number
  isrefunds?: number
  /** The delivery address. */
  address?: Address
  /** The seller's remark fields with the buyer's values. */
  remarks?: RemarkField[]
  /** The buyer's remark, if it isn't in the request. */
  remark?: string
  unlisted?: boolean
  /** The first order of a wish, if this one is an additional payment. */
  prepaidorderid?: number
  /** Whether a station may pay from its funds. Only for purchases that benefit its star, never for private ones. */
  funds?: boolean
  note?: Record<string, unknown>
}

/** Deletes all charges of an order, so that the provider accepts no payment for them. */
function voidCharges({ id }: Order) {
  for (const [code, { orderid }] of kept.charges) if (orderid === id) kept.charges.delete(code)
}

/** Creates a new charge for an order, which replaces the earlier ones. */
function charge(order: Order, channel: string) {
  voidCharges(order)
  const code = crypto.randomUUID()
  kept.charges.set(code, { orderid: order.id, channel })
  return { charge: code, ordersn: order.ordersn }
}

/** Whether the amount differs from the one that the user has seen. Nobody pays an amount that they haven't seen. */
const hasChanged = ({ payable }: Body, amount: number) =>
  payable !== undefined && toCents(number(payable)) !== toCents(amount)
const PRICE_CHANGED = '价格有变动，请确认后重新付款'

/** Whether the buyer can still pay the order. An order paid from a station's funds waits for the withdrawal instead. */
export const awaitsPayer = ({ status, channel }: Order) => status === UNPAID && channel !== 'prjpay'

/** Closes an order that its buyer has replaced with a new one. */
export const closeReplacedOrder = (order: Order) => endOrder(order, CLOSED, '您已重新下单')

/**
 * Returns a key that is equal for two orders of the same things. Other days or other remarks make a different order.
 */
function purchaseKey({ userid, optype, title, prepaidorderid, remark, remarks, items }: Order) {
  const things = items.map((line) => [line.itemid, line.reserve, line.remark].join())
  const about = [userid, optype, title, prepaidorderid, remark, remarks]
  return JSON.stringify([...about, ...new Set(things.sort())])
}

/** Closes the buyer's unpaid orders of the same things: the user has cancelled the payment and ordered again. */
function closeReplacedOrders(order: Order) {
  if (order.unlisted) return
  const wish = purchaseKey(order)
  findOrders((first) => awaitsPayer(first) && purchaseKey(first) === wish).forEach(
    closeReplacedOrder,
  )
}

/**
 * Removes lines that the buyer has ordered again from an unpaid order. The others can still be paid, without the
 * discount card.
 */
export function keepOthers(order: Order, isAnew: (line: OrderLine) => boolean) {
  const items = order.items.filter((line) => !isAnew(line))
  if (!items.length) return closeReplacedOrder(order)
  voidCharges(order)
  releaseCard(`order/${order.id}`)
  const amount = addMoney(order.shipfee ?? 0, ...items.map((line) => line.amount))
  changeOrder(order, { items, amount, discount: 0 })
}

/** Returns the payment method of a request, in the format of `PROVIDERS`. */
const wayIn = ({ paytype, channel }: Body) => `${number(paytype)}/${text(channel)}`

/** Checks the payment method: a provider, a transfer, or the funds of the buyer's station. */
function wayOf(body: Body, { optype, funds }: Purchase) {
  const way = wayIn(body)
  const isFunded = !!funds && way === FUNDS
  const isTransfer = way === TRANSFER && BY_TRANSFER.includes(optype)
  if (!PROVIDERS.has(way) && !isTransfer && !isFunded) refuse('不支持该支付方式')
  return { isFunded, isTransfer }
}

/** Staff need the screenshot to find a transfer. */
function requireScreenshot({ eftimg, serialno }: Body) {
  if (!text(eftimg) || !text(serialno)) refuse('请上传转账截图')
}

/** Creates an order at the service's prices. Returns the data that the payment provider needs. */
export function buildOrder(call: Call, purchase: Purchase) {
  const { me, body } = call
  const { id = newOrderId(), items, usage = 0, postage = 0, feeRatio = 0, ...more } = purchase
  const { address, remarks, premoney = 0, funds: _, ...plain } = more
  const { isFunded, isTransfer } = wayOf(body, purchase)
  if (!items.length) refuse('没有要支付的物品')
  const total = addMoney(postage, ...items.map(({ amount }) => amount))
  // Also refuses `NaN`.
  if (!(total < MOST_SUM)) refuse('订单金额不正确')
  if (isTransfer) requireScreenshot(body)
  const remark = typedText(body.remark, MOST_REMARK)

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
    // The exact difference, because the amount due is at least one cent.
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
  // Nothing can refuse the new order from here on, so the earlier unpaid one can be closed.
  closeReplacedOrders(order)
  holdCard(cardid, `order/${id}`)
  kept.table.unshift(order)
  kept.ids.set(order.id, order)
  kept.kinds.delete(order.optype)
  return isTransfer || isFunded ? { ordersn: order.ordersn } : charge(order, order.channel)
}

/**
 * Returns an order of the current user that can be paid now. An order paid from a station's funds has already been
 * requested.
 */
function unpaidOrder(call: Call): Order {
  const order = ownOrder(call)
  const end = closingReason(order)
  if (end) refuse(end)
  if (order.status !== UNPAID) refuse('该订单无需支付')
  if (order.channel === 'prjpay') refuse('提现审核通过后自动完成付款')
  const obstacle = obstacleTo(order)
  if (!obstacle) return order
  // The app reloads the order after the refusal, and must find it closed.
  endOrder(order, CLOSED, obstacle)
  return refuse(obstacle)
}

/** Creates a new charge for an unpaid order. */
export function payAgain(call: Call) {
  const order = unpaidOrder(call)
  if (!PROVIDERS.has(wayIn(call.body))) refuse('不支持该支付方式')
  if (hasChanged(call.body, orderSum(order))) refuse(PRICE_CHANGED)
  return charge(order, text(call.body.channel))
}

/** Pays an unpaid order by transfer. Staff then check the screenshot. */
export function payByTransfer(call: Call) {
  const order = unpaidOrder(call)
  if (!BY_TRANSFER.includes(order.optype)) refuse('不支持该支付方式')
  requireScreenshot(call.body)
  voidCharges(order)
  changeOrder(order, { status: IN_REVIEW, channel: 'transfer' })
}

/** Returns the reason why an order can no longer be paid. */
function obstacleTo(order: Order): string | undefined {
  try {
    runEffects(order, 'requirePayable')
  } catch (refusal) {
    if (refusal instanceof Refusal) return refusal.msg
    throw refusal
  }
}

/** Closes unpaid orders that have expired or whose items are no longer available. */
onClockTick(() => {
  for (const order of findOrders(({ status }) => status === UNPAID)) {
    const isLate = awaitsPayer(order) && order.until !== undefined && order.until <= seconds()
    const why = isLate ? '超时未付款' : obstacleTo(order)
    if (why) endOrder(order, CLOSED, why)
  }
})

/** Reopens an order whose transfer staff couldn't find. The buyer gets time to pay again. */
export function reopenOrder(order: Order) {
  changeOrder(order, { status: UNPAID, until: seconds() + TERM })
  notify(order, 'notFound')
}

/** Confirms a payment that didn't come through a provider. The provider's charges are void from then on. */
export function confirmPayment(order: Order) {
  voidCharges(order)
  complete(order)
}

/**
 * Marks an order as paid and triggers the reactions of the areas. If the order is no longer available, it is closed and
 * the payment refunded.
 */
function complete(order: Order) {
  const why = closingReason(order) || obstacleTo(order)
  if (why) {
    endOrder(order, CLOSED, why)
    changeOrder(order, { late: true, deleted: false })
    return notify(order, 'refunded', closingReason({ ...order, status: REFUNDED }))
  }
  changeOrder(order, { status: PAID, paytime: timeText(seconds()) })
  useUpCard(`order/${order.id}`)
  runEffects(order, 'paid')
  notify(order, 'paid')
}

const orderOf = (code: string) => findOrder(kept.charges.get(code)?.orderid ?? 0)

/** Returns the unpaid order of a charge, for the payment provider. */
export function chargedOrder(code: string): Order | undefined {
  const order = orderOf(code)
  return order?.status === UNPAID ? order : undefined
}

/**
 * Handles the provider's confirmation of a payment, which may arrive more than once. Returns whether the order is paid.
 * A void charge takes no money.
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

/* Ending orders. */

/** Returns the page where the buyer finds an order. */
export function orderLink({ id, issegs, optype, unlisted, yyaid }: Order): string {
  const page = ORDER_PAGES[optype]!
  if (!unlisted) return `${page}?id=${id}&issegs=${issegs}`
  // An unlisted payment has no page of its own, so the link opens its project.
  return yyaid ? `/pages/idols/detail?id=${yyaid}` : page
}

/** Notifies the buyer and the assignees of an event, with the texts of `NOTICES`. `more` fills in a detail. */
export function notify(order: Order, event: Event, more = '') {
  const { buyer, assignees }: News = NOTICES[event]
  const { id, issegs, eventid = 0, title } = order
  const facts = { id, issegs, eventid, more, order: `「${title}」`, page: orderLink(order) }
  if (buyer) notifyUsers(buyer, [order.userid], facts)
  // The assignees have never seen a late order as paid.
  if (!assignees || order.late) return
  for (const interest of interestsIn(order)) {
    const { userids = [], ...about } = interest.assignees?.(order, event) ?? {}
    notifyUsers(assignees, userids, { ...about, more })
  }
}

/**
 * Closes an unpaid order or refunds a paid one, with the reason in `ended`. Releases the discount card unless it was
 * used up. Does nothing if the order has already ended.
 */
export function endOrder(order: Order, status: typeof CLOSED | typeof REFUNDED, ended?: string) {
  if (order.status === CLOSED || order.status === REFUNDED) return
  runEffects(order, status === REFUNDED ? 'refunded' : 'closed')
  releaseCard(`order/${order.id}`)
  changeOrder(order, { status, refund: undefined, ended })
  if (status === REFUNDED) notify(order, 'refunded', closingReason(order))
}

/**
 * Using a card for another payment closes the unpaid order that holds it, unless that order is being paid from a
 * station's funds.
 */
onHeldCards((use) => {
  const order = kept.table.find(({ id, status }) => status === UNPAID && use === `order/${id}`)
  return order && order.channel !== 'prjpay'
    ? () => endOrder(order, CLOSED, '技能卡已用于其他付款')
    : undefined
})

/** Deletes an order that was never paid. */
export function deleteOrder(call: Call) {
  const [id] = text(call.body.s).split(';')
  const order = ownOrder(call, number(id))
  if (order.status !== UNPAID && order.status !== CLOSED) refuse('该订单无法删除')
  endOrder(order, CLOSED, '您已删除该订单')
  changeOrder(order, { deleted: true })
}
