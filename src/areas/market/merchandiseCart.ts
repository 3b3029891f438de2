import type { OrderCharge, PayChoice } from '@/areas/order/orderRecord'
import { defineCart, GONE, type Standing } from '@/areas/payment/cart'
import { APIPATH, Storage } from '@/libs/config'
import { ask, succeeded } from '@/libs/core'
import { pageUrl } from '@/platform/pages'
import type { Address } from '@/state/userRecord'
import { customOrder } from './marketService'
import { cartObstacle, entryAmount, type CartEntry, type Merchandise } from './merchandise'
import { useMkSrv } from './mkSrv'

/** The way of custom merchandise out of its cart and into an order. */

declare module '@/platform/storage' {
  interface Stored {
    dzMKShopping: CartEntry[]
    dzMKPay: { list: CartEntry[]; price: string; address?: Address }
    dzMKPaySurplus: CartEntry[]
  }
}

/** What the variants of some products cost now, and how many one orders at least. */
async function look(entries: CartEntry[]) {
  const ids = [...new Set(entries.flatMap(({ sku: { spuid } }) => spuid ?? []))]
  const replies = await Promise.all(
    ids.map((spuid) => ask<Merchandise>(APIPATH.custom_dosku, { spuid })),
  )
  if (!replies.every(Boolean)) return null
  const products = new Map(ids.map((id, index) => [id, replies[index]!]))

  return ({ sku: { skuid, spuid }, args: { nums } }: CartEntry): Standing | undefined => {
    // What came into the cart before entries knew their product stays as it is until it is ordered.
    const product = spuid && products.get(spuid)
    if (!product) return undefined
    const variant = succeeded(product) && product.skus.find(({ id }) => id === skuid)
    if (!variant) return { obstacle: GONE }
    const { price } = variant
    const text = cartObstacle(variant, nums)
    const page = pageUrl('/pages/market/custom', { spuid })
    return { price: price > 0 ? price : undefined, obstacle: text ? { text, page } : undefined }
  }
}

export const merchandiseCart = defineCart<CartEntry>({
  kept: Storage.onMKShopping,
  paying: Storage.onMKPay,
  others: Storage.onMKPaySurplus,
  keyOf: ({ sku: { skuid } }) => skuid,
  amountOf: entryAmount,
  titleOf: ({ sku: { title } }) => title,
  withPrice: (entry, price) => ({ ...entry, args: { ...entry.args, price } }),
  look,
  count: () => useMkSrv().getCart(),
})

/** Orders entries of the cart. Unpaid they wait among the orders, and are not sold a second time. */
export async function orderEntries(
  entries: CartEntry[],
  address: Address,
  payment: PayChoice & { eftimg?: string; serialno?: string },
): Promise<OrderCharge | null> {
  const reply = await customOrder({
    ...payment,
    address,
    remark: '',
    items: entries.map(({ sku: { skuid, attrs }, args: { nums, remark } }) => ({
      id: skuid,
      nums,
      remark,
      attrs,
    })),
  })
  if (succeeded(reply)) merchandiseCart.leave(entries)
  return reply
}
