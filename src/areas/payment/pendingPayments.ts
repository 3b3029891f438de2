import { DAY } from '@/libs/core'
import { now } from '@/platform/clock'
import { getStorage, setStorage } from '@/platform/storage'
import { useUserSrv } from '@/state/userSrv'

/**
 * Payments whose outcome the user has not seen. They are in the storage, because the phone may close the app while the
 * user pays in another one.
 */
interface PendingPayment {
  ordersn: string
  userid?: number
  /** Time (ms) after which the payment can no longer arrive. */
  until: number
}

declare module '@/platform/storage' {
  interface Stored {
    _PAYING_: PendingPayment[]
  }
}

const KEY = '_PAYING_'

/** Returns all stored payments except this one, also those of other users. */
const others = (ordersn: string) =>
  (getStorage(KEY) ?? []).filter((payment) => payment.ordersn !== ordersn)

/** Returns the pending payments of the current user. */
export const pendingPayments = () =>
  (getStorage(KEY) ?? []).filter(({ userid }) => userid === useUserSrv().mine.id)

export const isPending = (ordersn: string) =>
  pendingPayments().some((payment) => payment.ordersn === ordersn)

/** Stores a payment before the provider opens. */
export function keepPayment(ordersn: string) {
  const payment = { ordersn, userid: useUserSrv().mine.id, until: now() + DAY * 1000 }
  setStorage(KEY, [...others(ordersn), payment])
}

/** Removes a payment once the user has seen its outcome. */
export const forgetPayment = (ordersn: string) => setStorage(KEY, others(ordersn))
