import { KIND, type OrderCharge, type PayChoice } from '@/areas/order/orderRecord'
import { defineCart, GONE, type EntryState } from '@/areas/payment/cart'
import { APIPATH, Storage } from '@/libs/config'
import { ask, BUSY, NO_ACCESS, succeeded } from '@/libs/core'
import { pageUrl } from '@/platform/pages'
import type { Address } from '@/state/userRecord'
import { customOrder } from './marketService'
import { cartObstacle, entryAmount, type CartEntry, type Merchandise } from './merchandise'
import { useMkSrv } from './mkSrv'

/** The cart of custom merchandise, and its checkout. */

declare module '@/platform/storage' {
  interface Stored {
    dzMKShopping: CartEntry[]
    dzMKPay: { list: CartEntry[]; price: string; address?: Address }
    dzMKPaySurplus: CartEntry[]
  }
}

/** Loads current prices and minimum quantities of the products in the cart. */
async function look(entries: CartEntry[]) {
  const ids = [...new Set(entries.flatMap(({ sku: { spuid } }) => spuid ?? []))]
  const replies = await Promise.all(
    ids.map((spuid) => ask<Merchandise>(APIPATH.custom_dosku, { spuid })),
  )
  if (!replies.every(Boolean)) return null
  const products = new Map(ids.map((id, index) => [id, replies[index]!]))

  return ({ sku: { skuid, spuid }, args: { nums } }: CartEntry): EntryState | undefined => {
    // Older entries don't name their product, so they can't be checked before the order.
    const product = spuid && products.get(spuid)
    if (!product) return undefined
    // A busy service also refuses.
    if (!succeeded(product) && product.code !== NO_ACCESS) {
      return { doubt: { text: product.msg || BUSY } }
    }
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
  // The user may have chosen another number of pieces since.
  isSame: (one, other) => one.sku.skuid === other.sku.skuid && one.args.nums === other.args.nums,
  amountOf: entryAmount,
  titleOf: ({ sku: { title } }) => title,
  remarkOf: ({ args: { remark } }) => remark,
  withPrice: (entry, price) => ({ ...entry, args: { ...entry.args, price } }),
  look,
  optype: KIND.CUSTOM,
  count: () => useMkSrv().getCart(),
})

/**
 * Orders entries of the cart. They leave it once they are paid for, so after a cancelled payment the cart is as before.
 * The screenshot of a transfer is a payment.
 */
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
  if (reply && !succeeded(reply)) return reply
  if (reply && payment.eftimg) merchandiseCart.removeOrdered(entries)
  else merchandiseCart.noteOrder(entries, reply?.ordersn)
  return reply
}
