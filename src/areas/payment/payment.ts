import { closingReason, isPaid, type OrderCharge } from '@/areas/order/orderRecord'
import { orderDetail } from '@/areas/order/orderService'
import { BUSY, isInterrupted, showToast, sleep, succeeded, writeLog } from '@/libs/core'
import { emit } from '@/platform/events'
import { whileLoading } from '@/platform/notice'
import { currentPageNavigation, type PageNavigation } from '@/platform/pages'
import {
  pay,
  paymentProviders,
  type PaymentOutcome,
  type PaymentProvider,
} from '@/platform/payment'
import { useUserSrv } from '@/state/userSrv'
import {
  forgetPayment,
  keepPayment,
  lookUpEarlier,
  noteWarning,
  openResult,
  pendingPayments,
  resultPage,
} from './pendingPayments'

export interface AppPayment {
  channel: string
  /** The page that takes the payment. */
  from: PageNavigation
  /**
   * Creates the order, or requests a new charge for an unpaid one. Returns null if there was no response, and false if
   * the payer has already seen the reason for a refusal.
   */
  order: () => Promise<OrderCharge | null | false>
  /** The order appears in no list and reserves nothing. If its response is lost, the payer simply orders again. */
  unlisted?: boolean
  /** Called as soon as the payment has succeeded, even if the page or the panel is closed by then. */
  paid?: () => void
  /** Called if the outcome stays unknown. The payer may have paid, and must not find the same purchase again. */
  unclear?: () => void
  /**
   * Called when the service refuses the order, for pages that have to do more than reload. No other payment can start
   * until the returned promise has settled.
   */
  refused?: () => unknown
  /** Message after a successful payment. */
  thanks?: string
  /** Page to open after a successful payment: the payment-success page by default, none with `null`. */
  next?: string | null
  /** The next page replaces the one that takes the payment. */
  inPlace?: boolean
  /** Closes the popup that takes the payment, because another page or a message shows the outcome. */
  close?: () => void
}

/** Time to read a message before the next page opens, in seconds. */
export const READING = 2

let paying = false
export const isPaying = () => paying
/** Whether the outcome of a payment is pending, including one that began before the app was restarted. */
export const isOutcomePending = () => paying || pendingPayments().length > 0

/**
 * Allows only one payment at a time in the whole app. Otherwise a user could close a pending payment, start another one
 * and order the same thing twice.
 */
async function oneAtATime<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
  if (paying) {
    showToast('订单提交中...')
    return undefined
  }
  paying = true
  try {
    return await work()
  } finally {
    paying = false
  }
}

async function providerFor(channel: string): Promise<PaymentProvider | undefined> {
  const provider = channel.includes('alipay') ? 'alipay' : 'wxpay'
  try {
    if ((await paymentProviders()).includes(provider)) return provider
    showToast('该支付方式无法使用哟')
  } catch (error) {
    writeLog(3, error)
    showToast('该支付方式当前环境无法使用哟')
  }
  return undefined
}

/** Reports a paid order to its page, and reloads the balance, because the order may have added coins. */
export function notifyPaid() {
  emit('onOrderPaid')
  void useUserSrv().loadWallet({ handlesFailure: true })
}

/** Opens the list of orders if an order got no response. The order may exist and reserve the goods. */
export async function go2Orders({ open }: PageNavigation, close?: () => void) {
  close?.()
  showToast('未收到下单结果，请先在我的订单中查看')
  await sleep(READING)
  open('/pages/mine/order')
}

/** Delays before each query about an unclear payment, in seconds. */
export const PAUSES = [0, 1, 2, 3, 4]

/** The service closed or refunded the order, for this reason. */
interface Refused {
  why: string
}

/** Asks the service for the outcome of a payment. Returns `unknown` if the service can't tell yet. */
async function askOutcome(ordersn: string): Promise<PaymentOutcome | Refused> {
  for (const pause of PAUSES) {
    await sleep(pause)
    const order = await orderDetail(ordersn)
    const why = order && closingReason(order)
    if (why) return { why }
    if (order && isPaid(order)) return 'paid'
  }
  return 'unknown'
}

/** Tells the payer about an earlier payment that has arrived or may still arrive. Returns whether they can pay now. */
export async function mayPayNow(close?: () => void): Promise<boolean> {
  const { paid, unpaid, unclear } = await lookUpEarlier()
  // The bank may have confirmed an earlier payment late. The user must know it before they pay again.
  if (paid) {
    showToast(paid.why ? `上一笔订单：${paid.why}` : '上一笔订单已支付，请勿重复付款')
    await sleep(READING)
    close?.()
    notifyPaid()
    openResult(paid.ordersn)
  } else if (unclear) showToast(BUSY)
  else if (unpaid) {
    // The phone has closed the app at the provider, or another window is there. Only the user knows what they did.
    noteWarning(unpaid)
    showToast('上一笔付款暂未到账，如未付款请再次支付')
    await sleep(READING)
  }
  return !paid && !unclear && !unpaid
}

/**
 * Pays through a payment provider of the phone. Resolves when the payer has left for the next page or can retry; the
 * panel that started the payment may be closed by then. Creates no order that the phone can't pay. A payment counts as
 * successful only when the provider or the service confirms it.
 */
export const payInApp = ({
  channel,
  from,
  order,
  unlisted = false,
  paid,
  unclear,
  refused,
  thanks = '支付成功...',
  next,
  inPlace,
  close,
}: AppPayment) =>
  oneAtATime(async () => {
    const provider = await providerFor(channel)
    if (!provider) return

    if (!(await mayPayNow(close))) return

    const reply = await order()
    if (reply === null)
      return unlisted ? showToast('未收到下单结果，请重试') : go2Orders(from, close)
    if (!reply || !succeeded(reply)) {
      if (reply) showToast(reply.msg || '请求支付业务逻辑处理失败.')
      // The sign-in has expired. After signing in again, the user finds the page as they left it.
      if (isInterrupted()) return
      emit('onRefused')
      return void (await refused?.())
    }
    const { charge, ordersn } = reply
    keepPayment(ordersn)
    const said = await pay(provider, charge)
    // The payer may have opened another page while the order was created. Continue on that page.
    const here = currentPageNavigation()
    const result = resultPage(ordersn)
    function go(place: string) {
      if (inPlace && from.inFront()) return from.replace(place)
      here.open(place)
      // The user must not find the same purchase when they return.
      if (inPlace) void from.leave(0)
    }
    const outcome =
      said === 'unknown' ? await whileLoading('支付结果确认中...', () => askOutcome(ordersn)) : said
    if (outcome !== 'paid' && outcome !== 'unknown') forgetPayment(ordersn)
    if (outcome === 'cancelled') return showToast('支付已取消')
    close?.()
    if (outcome === 'unknown') {
      unclear?.()
      noteWarning(ordersn)
      showToast('暂未收到支付结果，请勿重复付款')
      // That page shows the outcome as soon as it is known.
      return go(result)
    }
    if (typeof outcome === 'object') {
      showToast(outcome.why)
      emit('onRefused')
      return refused?.()
    }
    paid?.()
    notifyPaid()
    showToast(thanks)
    await sleep(READING)
    forgetPayment(ordersn)
    if (next !== null) go(next ?? result)
  })

export interface TransferPayment extends Pick<AppPayment, 'from'> {
  order: () => Promise<OrderCharge | null>
  /** The transfer pays for an existing order. If the response is lost, the payer sends the same screenshot again. */
  existing?: boolean
  /** Message while the request is pending. It blocks all taps. */
  waiting: string
  thanks: string
  /** Message if the service refuses without a reason. */
  refused?: string
}

/**
 * Submits an order that was paid by transfer. Returns whether the service accepted it, or undefined if there was no
 * response or the sign-in has expired.
 */
export async function payByTransfer({
  from,
  order,
  existing = false,
  waiting,
  thanks,
  refused,
}: TransferPayment): Promise<boolean | undefined> {
  return oneAtATime(async () => {
    const reply = await whileLoading(waiting, order)
    if (!reply) {
      if (existing) showToast('未收到提交结果，请重试')
      else await go2Orders(from)
      return undefined
    }
    const text = succeeded(reply) ? thanks : reply.msg || refused
    if (text) showToast(text)
    if (succeeded(reply)) return true
    // After signing in again, the user finds the page as they left it.
    if (isInterrupted()) return undefined
    emit('onRefused')
    return false
  })
}
