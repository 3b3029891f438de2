import type { OrderCharge } from '@/areas/order/orderRecord'
import type { PayChoice } from '@/areas/payment/payment'
import { Storage } from '@/libs/config'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import type { Address } from '@/state/userRecord'
import { customOrder } from './marketService'
import { cartAmount, type CartEntry } from './merchandise'
import { useMkSrv } from './mkSrv'

/**
 * The cart of custom merchandise. It lies in the phone's storage, and so does what is being paid for: the
 * payment may go on on another page.
 */

declare module '@/platform/storage' {
  interface Stored {
    dzMKShopping: CartEntry[]
    dzMKPay: { list: CartEntry[]; price: string; address?: Address }
    dzMKPaySurplus: CartEntry[]
  }
}

export const cartEntries = (): CartEntry[] => getStorage(Storage.onMKShopping) ?? []

export function setCartEntries(entries: CartEntry[]) {
  setStorage(Storage.onMKShopping, entries)
  useMkSrv().getCart()
}

const isSame = (one: CartEntry) => (other: CartEntry) => one.sku.skuid === other.sku.skuid

/** Puts a variant into the cart, in the place of what was there of it. */
export const addToCart = (entry: CartEntry) =>
  setCartEntries([...cartEntries().filter((other) => !isSame(entry)(other)), entry])

/** Takes entries to their payment, and gives what they cost. */
export function checkOut(list: CartEntry[], others: CartEntry[]): string {
  const price = cartAmount(list)
  setStorage(Storage.onMKPay, { list, price })
  setStorage(Storage.onMKPaySurplus, others)
  return price
}

/** Takes them on to a transfer; the address that was picked for them is forgotten as the popup closes. */
export function go2Transfer(address: Address): string {
  setStorage(Storage.onMKPay, { ...getStorage(Storage.onMKPay)!, address })
  return '/pages/market/transfer'
}

/** They are ordered: only what was not selected, or came in meanwhile, stays in the cart. */
export function leaveCart(ordered: CartEntry[]) {
  const others = getStorage(Storage.onMKPaySurplus) ?? []
  const left = cartEntries().filter((entry) => !ordered.some(isSame(entry)))
  setCartEntries(left.map((entry) => others.find(isSame(entry)) ?? entry))
  removeStorage(Storage.onMKPay)
  removeStorage(Storage.onMKPaySurplus)
}

export const orderEntries = (
  entries: CartEntry[],
  address: Address,
  payment: PayChoice & { eftimg?: string; serialno?: string },
): Promise<OrderCharge | null> =>
  customOrder({
    ...payment,
    address,
    remark: '',
    items: entries.map(({ sku: { skuid, attrs }, args: { nums, remark } }) => ({
      ...{ id: skuid, nums, remark, attrs },
    })),
  })
