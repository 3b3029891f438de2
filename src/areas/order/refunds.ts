import { IN_REVIEW, isPaid, PAID, type OrderRecord } from './orderRecord'

/** What a buyer can do about the money of an order: ask for it, take the request back, or nothing. */
export function refundStep(order: OrderRecord): 'ask' | 'withdraw' | undefined {
  if (Number(order.isrefunds) !== 1 || !isPaid(order)) return undefined
  if (order.status === PAID) return 'ask'
  return order.status === IN_REVIEW ? 'withdraw' : undefined
}
