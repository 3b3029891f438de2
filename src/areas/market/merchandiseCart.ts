import type { OrderCharge, PayChoice } from '@/areas/order/orderRecord'
import { defineCart, type Prices } from '@/areas/payment/cart'
import { APIPATH, Storage } from '@/libs/config'
import { ask, succeeded } from '@/libs/core'
import type { Address } from '@/state/userRecord'
import { customOrder } from './marketService'
import { entryAmount, type CartEntry, type Merchandise } from './merchandise'
import { useMkSrv } from './mkSrv'

/** The way of custom merchandise out of its cart and into an order. */

declare module '@/platform/storage' {
  interface Stored {
    dzMKShopping: CartEntry[]
    dzMKPay: { list: CartEntry[]; price: string; address?: Address }
    dzMKPaySurplus: CartEntry[]
  }
}

const priceOf = ({ args: { price } }: CartEntry) => price

/** What the variants of some products cost now. One that costs nothing is agreed with customer service. */
async function findPrices(entries: CartEntry[]): Promise<Prices | null> {
  const products = new Set(entries.flatMap(({ sku: { spuid } }) => spuid ?? []))
  const replies = await Promise.all(
    [...products].map((spuid) => ask<Merchandise>(APIPATH.custom_dosku, { spuid })),
  )
  if (!replies.every(Boolean)) return null
  const variants = replies.flatMap((reply) => (succeeded(reply) ? reply.skus : []))
  // What came into the cart before entries knew their product keeps its price until it is ordered.
  const unknown = entries.filter(({ sku: { spuid } }) => !spuid)
  return Object.fromEntries([
    ...unknown.map((entry) => [entry.sku.skuid, priceOf(entry)]),
    ...variants.map(({ id, price }) => [id, price > 0 ? price : -1]),
  ])
}

export const merchandiseCart = defineCart<CartEntry>({
  kept: Storage.onMKShopping,
  paying: Storage.onMKPay,
  others: Storage.onMKPaySurplus,
  keyOf: ({ sku: { skuid } }) => skuid,
  amountOf: entryAmount,
  withPrice: (entry, price) => ({ ...entry, args: { ...entry.args, price } }),
  findPrices,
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
      ...{ id: skuid, nums, remark, attrs },
    })),
  })
  if (succeeded(reply)) merchandiseCart.leave(entries)
  return reply
}
