import { KIND, UNPAID, type OrderRecord } from '@/areas/order/orderRecord'

/** By the screenshot of a transfer, through a payment provider, or from the funds of a fan station. */
export type PayAgain = 'transfer' | 'provider' | 'station'

/**
 * Returns how an unpaid order can still be paid. Payments from station funds complete automatically after staff approve
 * them. An unpaid wish can't be paid later: the user makes a new one.
 */
export function payAgainBy({
  status,
  channel,
  optype,
}: Pick<OrderRecord, 'status' | 'channel' | 'optype'>): PayAgain[] {
  if (status !== UNPAID || optype === KIND.WISH) return []
  if (channel === 'prjpay') return ['station']
  return channel === 'transfer' ? ['transfer', 'provider'] : ['provider']
}

/** Whether staff found no money for the transfer. While they review it, the order has the status `IN_REVIEW`. */
export const lacksTransfer = ({ status, channel }: Pick<OrderRecord, 'status' | 'channel'>) =>
  channel === 'transfer' && status <= UNPAID
