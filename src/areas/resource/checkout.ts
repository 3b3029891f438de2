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

let ordering = false

/**
 * Orders entries, which leave the cart as soon as the order exists. It builds one order at a time: who
 * closes a payment that is under way and starts another must not order the same twice.
 */
export async function orderCheckout(order: ResourceOrder): Promise<OrderCharge | null> {
  if (ordering) return { code: 1, msg: '订单提交中...', charge: '', ordersn: '' }
  ordering = true
  const others = getStorage<ResourceCartEntry[]>(Storage.onPaySurplus)
  const reply = await buildOrder(order)
  ordering = false
  if (succeeded(reply)) {
    cancelCheckout()
    if (others) useResSrv().setEntries(others)
  }
  return reply
}
