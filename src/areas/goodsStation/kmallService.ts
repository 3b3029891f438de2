import type { PayChoice } from '@/areas/order/orderRecord'
import { placeOrder } from '@/areas/order/orderService'
import { APIPATH } from '@/libs/config'
import { submit, write } from '@/libs/core'
import type { Inbound, StationItem } from './siteRecord'

/** What customers of the goods station pay for, and tell it. */

const BUSY = { fail: '目前网络拥堵,请重试哟' }

/** A service at the fee that was agreed with customer service. */
export interface StationFee {
  ostype: number
  amount: number | string
  /** Parcels to send, or days to store. */
  nsize?: number | string
  /** The order whose goods are sent. */
  ordersn?: string
}

export const buildOrder = (order: PayChoice & Required<StationFee> & { remark: string }) =>
  placeOrder(APIPATH.khsite_paybuild, order)

/** An item as it comes back: its parcel is JSON text. */
export type SentItem = Omit<StationItem, 'logistics'> & { logistics: string }

export async function doitems(
  item: Omit<StationItem, 'logistics'> & Inbound & { orderid: number },
): Promise<SentItem | undefined> {
  return (await submit<{ oitem: SentItem }>(APIPATH.khsite_doitems, item, BUSY))?.oitem
}

/** The warehouse can begin. */
export const notify = (orderid: number) => write(APIPATH.khsite_notify, { orderid }, BUSY)
