import type { OrderCharge } from '@/areas/order/orderRecord'
import { buildOrder, loadPrices, type ResourceOrder } from '@/areas/order/resourceOrderService'
import { defineCart, GONE, type Standing } from '@/areas/payment/cart'
import { Storage } from '@/libs/config'
import { succeeded, timesMoney } from '@/libs/core'
import { pageUrl } from '@/platform/pages'
import { daysObstacle } from './booking'
import { useResSrv } from './resSrv'
import type { ResourceCartEntry } from './resourceRecord'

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

/** What placements cost now, and whether their days are still free: only the calendar of each knows. */
async function look(entries: ResourceCartEntry[]) {
  const ids = [...new Set(entries.map(({ id }) => id))]
  const [prices, calendars] = await Promise.all([
    loadPrices({ resourceids: ids.join(',') }),
    Promise.all(ids.map((id) => useResSrv().loadReserve({ resourceid: id, month: 12 }))),
  ])
  const isOffered = (id: number) => Number(prices?.[id]) >= 0
  if (!prices || ids.some((id, index) => isOffered(id) && !calendars[index])) return null

  return ({ id, reserve }: ResourceCartEntry): Standing | undefined => {
    const place = ids.indexOf(id)
    if (place < 0) return undefined
    if (!isOffered(id)) return { obstacle: GONE }
    const text = daysObstacle(reserve, calendars[place]!)
    const page = pageUrl('/pages/resource/detail', { id })
    return { price: Number(prices[id]), obstacle: text ? { text, page } : undefined }
  }
}

export const resourceCart = defineCart<ResourceCartEntry>({
  kept: Storage.onShopping,
  paying: Storage.onPay,
  others: Storage.onPaySurplus,
  keyOf: ({ id }) => id,
  // The same placement may have come in again, for other days.
  isSame: (one, other) =>
    one.id === other.id && one.reserve === other.reserve && one.nums === other.nums,
  amountOf: entryAmount,
  titleOf: ({ title }) => title,
  withPrice: (entry, price) => ({ ...entry, price }),
  look,
  count: () => useResSrv().getCart(),
})

/** Orders entries of the cart. */
export async function orderCheckout(order: ResourceOrder): Promise<OrderCharge | null> {
  const reply = await buildOrder(order)
  if (succeeded(reply)) resourceCart.leave(order.items)
  return reply
}
