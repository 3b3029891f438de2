import { IN_REVIEW, isPaid, PAID, type OrderRecord } from './orderRecord'

const GRANTED = 1

/** A wish is refundable until it is granted. */
const isRefundable = ({ wish, isrefunds }: OrderRecord) =>
  wish ? wish.ischeck !== GRANTED : Number(isrefunds) === 1

/** Returns what the buyer can do about a refund: request it, withdraw the request, or nothing. */
export function refundStep(order: OrderRecord): 'ask' | 'withdraw' | undefined {
  if (!isRefundable(order) || !isPaid(order)) return undefined
  if (order.status === PAID) return 'ask'
  return order.status === IN_REVIEW ? 'withdraw' : undefined
}
