import { IN_REVIEW, isPaid, PAID, type OrderRecord } from './orderRecord'

const GRANTED = 1

/** A refund of a wish can be requested until it is granted. A pending request can also be withdrawn later. */
const isRefundable = ({ wish, status, isrefunds }: OrderRecord) =>
  wish ? status === IN_REVIEW || wish.ischeck !== GRANTED : isrefunds === 1

/** Returns what the buyer can do about a refund: request it, withdraw the request, or nothing. */
export function refundStep(order: OrderRecord): 'ask' | 'withdraw' | undefined {
  if (!isRefundable(order) || !isPaid(order)) return undefined
  if (order.status === PAID) return 'ask'
  return order.status === IN_REVIEW ? 'withdraw' : undefined
}
