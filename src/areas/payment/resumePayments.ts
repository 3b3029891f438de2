import { isWorking } from '@/components/useBusy'
import { isInterrupted, showToast, sleep } from '@/libs/core'
import { isTyping } from '@/platform/fields'
import { currentPageNavigation, topPage } from '@/platform/pages'
import { isPaying, notifyPaid, PAUSES, READING } from './payment'
import {
  isPending,
  lookUpEarlier,
  openResult,
  pendingPayments,
  type LatePayment,
} from './pendingPayments'

/**
 * The user is paying, sending a form, typing, answering a popup or signing in again. Another page must not open over it.
 */
const isUserBusy = () =>
  isPaying() || isWorking() || isTyping() || isInterrupted() || !currentPageNavigation().isClear()

/** The user knows of an earlier payment, and its result waits until they aren't busy. */
let isResultWaiting = false

/** Tells the user that they have paid, and opens the result as soon as it doesn't interrupt them. */
async function announce({ ordersn, why }: LatePayment) {
  isResultWaiting = true
  showToast(why || '支付成功...')
  // Meanwhile, a checkout that has lost its goods in a restart closes itself.
  await sleep(READING)
  notifyPaid()
  const isLate = isUserBusy()
  // If the user begins another payment, that one reports the result, and it is no longer pending.
  while (isPending(ordersn) && isUserBusy()) await sleep(READING)
  // By now the user may be at another checkout, and must not take the result for that of the new purchase.
  if (isLate && isPending(ordersn)) showToast(`上一笔订单：${why || '支付成功'}`)
  openResult(ordersn)
  isResultWaiting = false
}

/** Number of calls of `resumePayments`. Each call ends the earlier ones. */
let resumed = 0

/**
 * Looks up the payments whose outcome the user has not seen, and opens the result. An order that is still unpaid is no
 * news, because the user may have cancelled its payment.
 */
export async function resumePayments() {
  const turn = ++resumed
  // After a connection failure, the user's retry resumes the payments again.
  const isOver = () =>
    isResultWaiting || turn !== resumed || topPage.value?.path === 'pages/request-failed'
  for (const pause of PAUSES) {
    await sleep(pause)
    // A new payment reports the earlier ones itself, unless its own lookup gets no response.
    while (isPaying()) await sleep(READING)
    if (isOver() || !pendingPayments().length) return
    const { paid } = await lookUpEarlier()
    if (paid && !isPaying() && !isOver() && isPending(paid.ordersn)) return announce(paid)
  }
}
