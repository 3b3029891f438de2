import { isStillPaid, REFUNDING, type OrderRecord } from '@/areas/order/orderRecord'
import { FIXED_PRICE } from './marketRecord'

const RECEIVED = 2

/**
 * Returns how the buyer gets a refund: by asking the seller (`ask`), immediately (`direct`), or by following an
 * existing request (`progress`).
 */
export function refundWay(order: OrderRecord): 'progress' | 'ask' | 'direct' | undefined {
  const { status, shipstatus, isrefunds, eventid = 0, isoptype = FIXED_PRICE } = order
  if (!isStillPaid(order) || shipstatus === RECEIVED || isrefunds !== 1) return undefined
  if (status === REFUNDING && eventid > 0) return 'progress'
  return isoptype === FIXED_PRICE ? 'ask' : 'direct'
}
