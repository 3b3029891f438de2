import type { OrderCharge } from '@/areas/order/orderRecord'
import { buildOrder, loadPrices, type ResourceOrder } from '@/areas/order/resourceOrderService'
import { defineCart } from '@/areas/payment/cart'
import { Storage } from '@/libs/config'
import { succeeded, timesMoney } from '@/libs/core'
import { useResSrv, type ResourceCartEntry } from './resSrv'

/** The way of support placements out of the cart and into an order. */

export interface Checkout {
  list: ResourceCartEntry[]
  /** Their total, before a discount card. */
  price: string
  /** Of an order that exists: its placements. */
  resourceids?: number[]
}

declare module '@/platform/storage' {
  interface Stored {
    dzShopping: ResourceCartEntry[]
    dzPay: Checkout
    dzPaySurplus: ResourceCartEntry[]
  }
}

export const entryAmount = ({
  price,
  days,
  nums,
}: Pick<ResourceCartEntry, 'price' | 'days' | 'nums'>) => timesMoney(price, days * nums)

export const resourceCart = defineCart<ResourceCartEntry>({
  kept: Storage.onShopping,
  paying: Storage.onPay,
  others: Storage.onPaySurplus,
  keyOf: ({ id }) => id,
  // The same placement may have come in again, for other days.
  isSame: (one, other) =>
    one.id === other.id && one.reserve === other.reserve && one.nums === other.nums,
  amountOf: entryAmount,
  withPrice: (entry, price) => ({ ...entry, price }),
  findPrices: (entries) => loadPrices({ resourceids: entries.map(({ id }) => id).join(',') }),
  count: () => useResSrv().getCart(),
})

/** Orders entries of the cart. */
export async function orderCheckout(order: ResourceOrder): Promise<OrderCharge | null> {
  const reply = await buildOrder(order)
  if (succeeded(reply)) resourceCart.leave(order.items)
  return reply
}
