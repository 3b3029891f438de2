import {
  CLOSED,
  IN_REVIEW,
  isPaid,
  orderSum,
  PAID,
  REFUNDED,
  UNPAID,
  type OrderLine,
  type OrderRecord,
} from '@/areas/order/orderRecord'
import { IdolsPayType, PayType } from '@/libs/constants'
import { dateStr } from '@/libs/core/dates'
import { addMoney, toCents } from '@/libs/core/money'
import { number, refuse, text, type Body, type Call } from '../../core/area'
import { seconds } from '../../core/clock'
import { nextId, records } from '../../core/db'
import { releaseCard, reserveCard, useUpCard, type Usage } from '../plaza/cards'
import { sampleOrders } from './samples'

/** The one table of orders, of every kind: how they are built, paid, refunded and deleted. */

export interface Order extends OrderRecord {
  /** The transfer screenshot of an order in review. */
  eftimg?: string
  /** What the kind needs when the order is paid. */
  note?: Record<string, unknown>
}

interface Charge {
  orderid: number
  channel: string
}

type Effect = (order: Order) => void
const paid = new Map<number, Effect>()
const dropped = new Map<number, Effect>()

/** What happens when an order of a kind is paid: coins are credited, … */
export const onPaid = (optype: number, effect: Effect) => void paid.set(optype, effect)

/** What happens when nothing will come of an order: the days that it held are free again, … */
export const onDropped = (optype: number, effect: Effect) => void dropped.set(optype, effect)

const shown = new Map<number, (order: Order) => Partial<OrderRecord>>()

/** What the buyers of a kind are told beside the order itself, worked out when they look. */
export const onShown = (optype: number, tell: (order: Order) => Partial<OrderRecord>) =>
  void shown.set(optype, tell)

export const asShown = (order: Order): OrderRecord => ({
  ...order,
  ...shown.get(order.optype)?.(order),
})

export const orders = records(() => ({
  table: sampleOrders(),
  /** What the payment provider was given, by its text. Each charge pays one order once. */
  charges: new Map<string, Charge>(),
}))

const timeText = (time: number) => dateStr(time, 'Y-m-d h:i:s')

/** The channels that a payment provider serves, by the code that the app sends. */
const PROVIDERS = new Set(
  [...PayType.app, ...IdolsPayType.app].map(({ channel, id }) => `${id}/${channel}`),
)
const TRANSFER = '4/transfer'

/** The id of an order to come, for what must be held for it before it is built. */
export const newOrderId = () => nextId('order', 500001)

interface Purchase {
  id?: number
  optype: number
  title: string
  /** Lines with the prices of the service's own records. */
  items: OrderLine[]
  /** Where a discount card must be good for. */
  usage?: Usage
  postage?: number
  /** What comes on top of the price: a guarantee. */
  premoney?: number
  refid?: number
  starid?: number
  remarks?: string
  attchs?: string
  note?: Record<string, unknown>
}

/** A fresh charge for an order; what was given out before is worth nothing any more. */
function charge({ id: orderid, ordersn }: Order, channel: string) {
  for (const [code, given] of orders.charges) {
    if (given.orderid === orderid) orders.charges.delete(code)
  }
  const code = crypto.randomUUID()
  orders.charges.set(code, { orderid, channel })
  return { charge: code, ordersn }
}

/** What the payer was shown is what they pay, or nothing. */
function checkPayable({ payable }: Body, amount: number) {
  if (payable !== undefined && toCents(text(payable)) !== toCents(amount)) {
    refuse('价格有变动，请确认后重新付款')
  }
}

/** Builds an order at the service's prices and answers with what the payment provider needs. */
export function buildOrder({ me, body }: Call, purchase: Purchase) {
  const { id = newOrderId(), optype, title, items, usage = 0, postage = 0, ...more } = purchase
  const { premoney = 0 } = more
  const way = `${number(body.paytype)}/${text(body.channel)}`
  if (!PROVIDERS.has(way) && way !== TRANSFER) refuse('不支持该支付方式')
  if (!items.length) refuse('没有要支付的物品')
  const eftimg = text(body.eftimg)
  if (way === TRANSFER && (!eftimg || !text(body.serialno))) refuse('请上传转账截图')

  const total = addMoney(postage, ...items.map(({ amount }) => amount))
  const discount = reserveCard(number(body.vcardid), {
    userid: me.id,
    usage,
    amount: total,
    use: `order/${id}`,
  })
  const amount = Math.max(addMoney(total, -discount), 0.01)
  checkPayable(body, orderSum({ amount, premoney }))
  const stime = seconds()
  const order: Order = {
    id,
    ordersn: `${dateStr(stime, 'Ymdhis')}${id}`,
    optype,
    status: way === TRANSFER ? IN_REVIEW : UNPAID,
    title,
    amount,
    // To the cent what is missing in the sum.
    discount: addMoney(total, -amount),
    premoney,
    channel: text(body.channel),
    stime,
    addtime: timeText(stime),
    paytime: '',
    userid: me.id,
    refid: 0,
    starid: 0,
    yyaid: 0,
    issegs: 0,
    remark: text(body.remark),
    items,
    shipfee: postage,
    eftimg,
    ...more,
  }
  orders.table.unshift(order)
  return way === TRANSFER ? { ordersn: order.ordersn } : charge(order, order.channel)
}

const FUNDING = 5

/** What a user has given to the funding projects for a star. */
export const supportOf = (userid: number, starid: number): number =>
  addMoney(
    ...orders.table
      .filter((order) => order.optype === FUNDING && order.userid === userid)
      .filter((order) => order.starid === starid && isPaid(order) && order.status !== REFUNDED)
      .map(orderSum),
  )

/** An order of the caller; nobody sees those of others. */
export function ownOrder({ me, body }: Call, id = number(body.id ?? body.orderid)): Order {
  const order = orders.table.find((row) => row.id === id && row.userid === me.id)
  return order ?? refuse('订单不存在')
}

/** Gives a fresh charge for an order that is still unpaid. */
export function payAgain(call: Call) {
  const order = ownOrder(call)
  if (order.status !== UNPAID) refuse('该订单无需支付')
  checkPayable(call.body, orderSum(order))
  return charge(order, text(call.body.channel))
}

/** Marks an order as paid, with everything that follows from it. */
export function settle(order: Order) {
  order.status = PAID
  order.paytime = timeText(seconds())
  useUpCard(`order/${order.id}`)
  paid.get(order.optype)?.(order)
}

const orderOf = (code: string) =>
  orders.table.find(({ id }) => id === orders.charges.get(code)?.orderid)

/** What a charge is for; only the payment provider asks. */
export function chargedOrder(code: string): Order | undefined {
  const order = orderOf(code)
  return order?.status === UNPAID ? order : undefined
}

/** The provider has the money, and may say so more than once. Gives whether the order is paid. */
export function redeem(code: string): boolean {
  const order = orderOf(code)
  if (!order) return false
  if (order.status === UNPAID) {
    order.channel = orders.charges.get(code)!.channel
    settle(order)
  }
  return isPaid(order)
}

/** Pays an unpaid order by the screenshot of a transfer, which staff then look at. */
export function payByTransfer(call: Call) {
  const order = ownOrder(call)
  if (order.status !== UNPAID) refuse('该订单无需支付')
  if (!text(call.body.eftimg) || !text(call.body.serialno)) refuse('请上传转账截图')
  Object.assign(order, { status: IN_REVIEW, channel: 'transfer', eftimg: text(call.body.eftimg) })
}

/** Nothing will come of an order: closed, refunded or deleted. A card that is not used up is free again. */
export function drop(order: Order) {
  releaseCard(`order/${order.id}`)
  dropped.get(order.optype)?.(order)
}

/** Closes an order, or pays its buyer back. */
export function endOrder(order: Order, status: typeof CLOSED | typeof REFUNDED) {
  order.status = status
  drop(order)
}

/** Removes an order that was never paid. */
export function deleteOrder(call: Call) {
  const [id] = text(call.body.s).split(';')
  const order = ownOrder(call, number(id))
  if (order.status !== UNPAID && order.status !== CLOSED) refuse('该订单无法删除')
  if (order.status === UNPAID) drop(order)
  orders.table.splice(orders.table.indexOf(order), 1)
}
