import { KIND, UNPAID, type OrderRecord } from '@/areas/order/orderRecord'

/** By the screenshot of a transfer, by a payment provider, or from the funds of a station. */
export type PayAgain = 'transfer' | 'provider' | 'station'

/**
 * How an order can still be paid. From a station it is paid by itself, once staff agree; a wish is made
 * anew.
 */
export function payAgainBy({
  status,
  channel,
  optype,
}: Pick<OrderRecord, 'status' | 'channel' | 'optype'>): PayAgain[] {
  if (Number(status) !== UNPAID || optype === KIND.WISH) return []
  if (channel === 'prjpay') return ['station']
  return channel === 'transfer' ? ['transfer', 'provider'] : ['provider']
}

/** Staff have found no money for the screenshot of a transfer. While they look, the order is in review. */
export const lacksTransfer = ({ status, channel }: Pick<OrderRecord, 'status' | 'channel'>) =>
  channel === 'transfer' && Number(status) <= UNPAID
