import { isStillPaid, REFUNDING, type OrderRecord } from '@/areas/order/orderRecord'
import { FIXED_PRICE } from './marketRecord'

const RECEIVED = 2

/**
 * Returns how the buyer gets a refund: by following an existing request (`progress`), by asking the seller (`ask`), or
 * immediately (`direct`). A draw or an auction is refunded immediately, even if there is a request.
 */
export function refundWays(order: OrderRecord): ('progress' | 'ask' | 'direct')[] {
  const { status, shipstatus, isrefunds, eventid, isoptype } = order
  if (!isStillPaid(order) || shipstatus === RECEIVED || isrefunds !== 1) return []
  const isAsked = status === REFUNDING && !!eventid
  if ((isoptype || FIXED_PRICE) === FIXED_PRICE) return [isAsked ? 'progress' : 'ask']
  return isAsked ? ['progress', 'direct'] : ['direct']
}
