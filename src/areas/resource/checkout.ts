import { KIND, type OrderCharge } from '@/areas/order/orderRecord'
import { buildOrder, loadPrices, type ResourceOrder } from '@/areas/order/resourceOrderService'
import { defineCart, GONE, type EntryState } from '@/areas/payment/cart'
import { Storage } from '@/libs/config'
import { succeeded, timesMoney } from '@/libs/core'
import { pageUrl } from '@/platform/pages'
import { daysObstacle } from './booking'
import { useResSrv } from './resSrv'
import type { ResourceCartEntry } from './resourceRecord'

/** Cart and checkout of support placements. */

export interface Checkout {
  list: ResourceCartEntry[]
  /** Total before a discount card. */
  price: string
  /** Ids of the placements, if the order already exists. */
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

/** Loads the current prices and free days. Only the calendar of a placement shows whether its days are still free. */
async function look(entries: ResourceCartEntry[]) {
  const ids = [...new Set(entries.map(({ id }) => id))]
  const [prices, calendars] = await Promise.all([
    loadPrices({ resourceids: ids.join(',') }),
    Promise.all(ids.map((id) => useResSrv().loadReserve({ resourceid: id, month: 12 }))),
  ])
  const isOffered = (id: number) => (prices?.[id] ?? -1) >= 0
  if (!prices) return null

  return ({ id, reserve }: ResourceCartEntry): EntryState | undefined => {
    const place = ids.indexOf(id)
    if (place < 0) return undefined
    if (!isOffered(id)) return { obstacle: GONE }
    const [price, months] = [prices[id], calendars[place]]
    const page = pageUrl('/pages/resource/detail', { id })
    if (!months) return { price, doubt: { text: '暂时无法确认档期', page } }
    const text = daysObstacle(reserve, months)
    return { price, obstacle: text ? { text, page } : undefined }
  }
}

export const resourceCart = defineCart<ResourceCartEntry>({
  kept: Storage.onShopping,
  paying: Storage.onPay,
  others: Storage.onPaySurplus,
  keyOf: ({ id }) => id,
  // The cart may contain the same placement again for other days.
  isSame: (one, other) =>
    one.id === other.id && one.reserve === other.reserve && one.nums === other.nums,
  amountOf: entryAmount,
  titleOf: ({ title }) => title,
  remarkOf: ({ remark }) => remark,
  withPrice: (entry, price) => ({ ...entry, price }),
  look,
  optype: KIND.RESOURCE,
  count: () => useResSrv().getCart(),
})

/** Orders placements, and removes them from the cart once the order exists. */
export async function orderCheckout(order: ResourceOrder): Promise<OrderCharge | null> {
  const reply = await buildOrder(order)
  if (!reply) resourceCart.noteOrder(order.items)
  else if (succeeded(reply)) resourceCart.removeOrdered(order.items)
  return reply
}
