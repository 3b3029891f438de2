import { closingReason, isPaid, UNPAID } from '@/areas/order/orderRecord'
import { orderDetail } from '@/areas/order/orderService'
import { DAY } from '@/libs/core'
import { now } from '@/platform/clock'
import { currentPageNavigation, pageUrl, topPage } from '@/platform/pages'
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
  /** The user knows that the payment may still arrive. */
  isWarned?: boolean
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

/** Numbers of the orders that this app has paid for or found since it was started. */
const known = new Set<string>()

/** Whether an order certainly exists, even if a busy service refuses to send it. */
export const isKnown = (ordersn: string) => known.has(ordersn)

/** Stores a payment before the provider opens. */
export function keepPayment(ordersn: string) {
  known.add(ordersn)
  const payment = { ordersn, userid: useUserSrv().mine.id, until: now() + DAY * 1000 }
  setStorage(KEY, [...others(ordersn), payment])
}

/** Notes that the user has been asked not to pay twice. They can then pay without being asked again. */
export const noteWarning = (ordersn: string) =>
  setStorage(
    KEY,
    (getStorage(KEY) ?? []).map((payment) =>
      payment.ordersn === ordersn ? { ...payment, isWarned: true } : payment,
    ),
  )

/** Removes a payment once the user has seen its outcome. */
export const forgetPayment = (ordersn: string) => setStorage(KEY, others(ordersn))

export const resultPage = (ordersn: string) => pageUrl('pages/paysuccess', { s: ordersn })

/** An earlier payment whose money has arrived. If the service has returned it, `why` is the reason. */
export interface LatePayment {
  ordersn: string
  why: string
}

/**
 * Looks up the payments whose outcome the user has not seen. Returns one that has been `paid`, the number of one that is
 * still `unpaid` without a warning to the user, and whether another one is `unclear`, because there was no response.
 */
export async function lookUpEarlier() {
  const found: { paid?: LatePayment; unpaid?: string; unclear: boolean } = { unclear: false }
  const lookups = pendingPayments().map(async ({ ordersn, until, isWarned }) => {
    // This page looks up its order itself.
    if (topPage.value?.url === resultPage(ordersn)) return
    const order = await orderDetail(ordersn)
    const isExpired = until < now()
    if (order && isPaid(order)) found.paid ??= { ordersn, why: closingReason(order) }
    // A lookup that always fails must not prevent payments for good.
    else if (order === null) found.unclear ||= !isExpired
    else if (isExpired) forgetPayment(ordersn)
    else if (order && order.status === UNPAID && !isWarned) found.unpaid = ordersn
  })
  await Promise.all(lookups)
  return found
}

/** Opens the result of an earlier payment, unless the user has seen it on another page or in another window by now. */
export function openResult(ordersn: string) {
  if (!isPending(ordersn)) return
  known.add(ordersn)
  currentPageNavigation().open(resultPage(ordersn))
  // The user knows the outcome, even if they leave before the page has loaded.
  forgetPayment(ordersn)
}
