import { IN_REVIEW, isPaid, PAID, type OrderRecord } from './orderRecord'

const GRANTED = 1

/** The money for a wish can be asked back until it is granted. */
const isRefundable = ({ wish, isrefunds }: OrderRecord) =>
  wish ? wish.ischeck !== GRANTED : Number(isrefunds) === 1

/** What a buyer can do about the money of an order: ask for it, take the request back, or nothing. */
export function refundStep(order: OrderRecord): 'ask' | 'withdraw' | undefined {
  if (!isRefundable(order) || !isPaid(order)) return undefined
  if (order.status === PAID) return 'ask'
  return order.status === IN_REVIEW ? 'withdraw' : undefined
}
