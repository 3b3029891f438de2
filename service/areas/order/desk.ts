import {
  CLOSED,
  IN_REVIEW,
  KIND,
  orderSum,
  PAID,
  REFUNDED,
  REFUNDING,
  UNPAID,
} from '@/areas/order/orderRecord'
import { orderType, OrderStatus } from '@/libs/constants'
import { publicProfile } from '../../core/db'
import { addDesk } from '../../core/operator'
import { receiveOrder, rejectRefund, shipOrder } from './afterSales'
import {
  endOrder,
  findOrder,
  findOrders,
  reopenOrder,
  confirmPayment,
  statusOf,
  type Order,
} from './orders'

/** The order desk, where staff handle the orders of all users. */

const buyer = ({ userid }: Order) => publicProfile(userid).nick

type Decision = (order: Order) => void

/** Actions of staff by the status of the order. */
const decisions: Record<number, Record<string, Decision>> = {
  [UNPAID]: { 到账: confirmPayment, 关闭: (order) => endOrder(order, CLOSED) },
  [PAID]: { 退款: (order) => endOrder(order, REFUNDED) },
  [IN_REVIEW]: { 通过: confirmPayment, 退回: reopenOrder },
  [CLOSED]: { 到账: confirmPayment },
}

/** Decisions about a refund request. Requests that go to a seller are decided in their ticket. */
const refundDecisions: Record<string, Decision> = {
  同意退款: (order) => endOrder(order, REFUNDED),
  拒绝退款: rejectRefund,
}

/** The platform itself ships custom merchandise and the goods of its mall. */
const SENT_BY_STAFF: number[] = [KIND.CUSTOM, KIND.MALL]
const parcelSteps: Record<string, Decision> = {
  发货: (order) => shipOrder(order, 'shunfeng', `SF${order.ordersn.slice(-12)}`),
  签收: receiveOrder,
}

function decisionsFor(order: Order): Record<string, Decision> {
  const { status, refund, optype, attchs, shipstatus, channel, late } = order
  // Orders paid from project funds are decided with the withdrawal.
  if (status === UNPAID && channel === 'prjpay') return {}
  // A bank transfer can still arrive after the order was closed. It is refunded once.
  if (status === CLOSED && (channel !== 'transfer' || late)) return {}
  if (refund !== undefined) return status === REFUNDING ? {} : refundDecisions
  const step = ['发货', '签收'][shipstatus ?? 0]
  const isSent = status === PAID && !!attchs && SENT_BY_STAFF.includes(optype) && step
  return { ...decisions[status], ...(isSent && { [step]: parcelSteps[step]! }) }
}

const canDecide = (order: Order) => Object.keys(decisionsFor(order)).length > 0

/** Whether the buyer waits for a refund decision or a parcel. Such orders are listed even if they are archived. */
const isAwaited = (order: Order) =>
  Object.keys(decisionsFor(order)).some((action) => action in refundDecisions || action === '发货')

const decide = (action: string) => [
  action,
  ({ id }: Record<string, string>) => {
    const order = findOrder(Number(id))
    if (order) decisionsFor(order)[action]?.(order)
  },
]

addDesk('orders', {
  title: '订单',
  rows: () =>
    [
      ...findOrders((row) => !row.issegs && (!row.deleted || canDecide(row))).slice(0, 200),
      ...findOrders((order) => !!order.issegs && isAwaited(order)),
    ].map((row) => ({
      id: row.id,
      text: [
        buyer(row),
        row.optype === KIND.POMELOS ? '柚子' : (orderType[row.optype]?.name ?? ''),
        `${row.title} ¥${orderSum(row)}`,
        OrderStatus[statusOf(row)]?.name,
        ...(row.refund === undefined ? [] : [`申请退款：${row.refund}`]),
      ].join(' · '),
      actions: Object.keys(decisionsFor(row)),
    })),
  actions: Object.fromEntries(
    [...Object.values(decisions), refundDecisions, parcelSteps].flatMap(Object.keys).map(decide),
  ),
})
