import type { PayChoice } from '@/areas/order/orderRecord'
import { placeOrder } from '@/areas/order/orderService'
import { APIPATH } from '@/libs/config'
import { submit, write } from '@/libs/core'
import type { Inbound, StationItem } from './siteRecord'

/** Requests of customers to the goods station. */

const BUSY = { fail: '目前网络拥堵,请重试哟' }

/** A service, and the fee that was agreed with customer service. */
export interface StationFee {
  ostype: number
  amount: number | string
  /** Number of parcels to ship, or of days to store. */
  nsize?: number | string
  /** Number of the order whose goods are shipped. */
  ordersn?: string
}

export const buildOrder = (order: PayChoice & Required<StationFee> & { remark: string }) =>
  placeOrder(APIPATH.khsite_paybuild, order)

/** An item as received: `logistics` is a JSON string. */
export type SentItem = Omit<StationItem, 'logistics'> & { logistics: string }

export async function doitems(
  item: Omit<StationItem, 'logistics'> & Inbound & { orderid: number },
): Promise<SentItem | undefined> {
  return (await submit<{ oitem: SentItem }>(APIPATH.khsite_doitems, item, BUSY))?.oitem
}

/** Notifies the warehouse that it can start with an order. */
export const notify = (orderid: number) => write(APIPATH.khsite_notify, { orderid }, BUSY)
