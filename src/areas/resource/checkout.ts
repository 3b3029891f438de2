import type { OrderCharge } from '@/areas/order/orderRecord'
import { buildOrder, type ResourceOrder } from '@/areas/order/resourceOrderService'
import { Storage } from '@/libs/config'
import { addMoney, formatPrice, succeeded, timesMoney } from '@/libs/core'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { useResSrv, type ResourceCartEntry } from './resSrv'

/**
 * The way of support placements out of the cart and into an order. What is paid for, and what stays in the
 * cart, lies in the phone's storage, since the payment may go on on another page.
 */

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

type Counted = Pick<ResourceCartEntry, 'price' | 'days' | 'nums'>

export const entryAmount = ({ price, days, nums }: Counted) => timesMoney(price, days * nums)

export const cartAmount = (entries: Counted[]) => formatPrice(addMoney(...entries.map(entryAmount)))

/** Takes entries to their payment, and gives what they cost. The others stay in the cart. */
export function checkOut(list: ResourceCartEntry[], others: ResourceCartEntry[]): string {
  const price = cartAmount(list)
  setStorage(Storage.onPay, { list, price } satisfies Checkout)
  setStorage(Storage.onPaySurplus, others)
  return price
}

export function cancelCheckout() {
  removeStorage(Storage.onPay)
  removeStorage(Storage.onPaySurplus)
}

const isSame = (one: ResourceCartEntry) => (other: ResourceCartEntry) =>
  one.id === other.id && one.reserve === other.reserve && one.nums === other.nums

/** An order exists: its entries leave the cart. What came in meanwhile stays. */
export function leaveCart(ordered: ResourceCartEntry[]) {
  const others = getStorage(Storage.onPaySurplus)
  cancelCheckout()
  const resSrv = useResSrv()
  const left = resSrv.getEntries().filter((entry) => !ordered.some(isSame(entry)))
  if (others) resSrv.setEntries(left.map((entry) => others.find(isSame(entry)) ?? entry))
}

/** Orders entries of the cart. */
export async function orderCheckout(order: ResourceOrder): Promise<OrderCharge | null> {
  const reply = await buildOrder(order)
  if (succeeded(reply)) leaveCart(order.items)
  return reply
}
