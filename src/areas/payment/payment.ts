import { endOf, isPaid, type OrderCharge } from '@/areas/order/orderRecord'
import { orderDetail } from '@/areas/order/orderService'
import { showToast, sleep, succeeded, writeLog } from '@/libs/core'
import { emit } from '@/platform/events'
import { whileLoading } from '@/platform/notice'
import { fromHere, pageUrl, type Ways } from '@/platform/pages'
import {
  pay,
  paymentProviders,
  type PaymentOutcome,
  type PaymentProvider,
} from '@/platform/payment'
import { useUserSrv } from '@/state/userSrv'

declare module '@/platform/events' {
  interface AppEvents {
    /** The payment provider has the money for an order. */
    onOrderPaid: void
  }
}

export interface AppPayment {
  channel: string
  /** The page that takes the payment. */
  from: Ways
  /**
   * Builds the order, or opens an unpaid one again. Gives null when no answer came, and false for a
   * refusal that the payer has read already.
   */
  order: () => Promise<OrderCharge | null | false>
  /** Nobody can pay the order from a list later on, and it holds nothing: after a lost answer one begins anew. */
  unlisted?: boolean
  /** The money has gone through. It runs at once, also when page and panel are gone by then. */
  paid?: () => void
  /** The service said no: what the page shows may be out of date. No other payment begins until it has loaded anew. */
  refused?: () => unknown
  /** Said when the money has gone through. */
  thanks?: string
  /** Where the payer goes then: to the payment-success page if nothing else is said, nowhere with `null`. */
  next?: string | null
  /** The page that takes the payment has done its work, and the next one stands in its place. */
  inPlace?: boolean
  /** Closes the popup that takes the payment: the page, or another one, tells what became of it. */
  close?: () => void
}

/** How long a payer can read a text before the next page opens, in seconds. */
const READING = 2

let paying = false
export const isPaying = () => paying

/**
 * One payment at a time in the whole app: who closes one that is under way and begins another must not
 * order the same twice.
 */
async function alone<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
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

/** An order has been paid: its page follows, and the balance, to which it may have brought coins. */
export function tellPaid() {
  emit('onOrderPaid')
  void useUserSrv().loadWallet()
}

/** Without an answer the order may exist all the same, and hold what it is for. */
export async function go2Orders({ open }: Ways, close?: () => void) {
  close?.()
  showToast('未收到下单结果，请先在我的订单中查看')
  await sleep(READING)
  open('/pages/mine/order')
}

/** Pauses between the questions about a payment without a clear outcome, in seconds. */
const PAUSES = [0, 1, 2, 3, 4]

/** The service has ended the order before it was paid, and says why. */
interface Refused {
  why: string
}

/** Asks the service what became of a payment; `unknown` when it cannot tell for now. */
async function askOutcome(ordersn: string): Promise<PaymentOutcome | Refused> {
  for (const pause of PAUSES) {
    await sleep(pause)
    const order = await orderDetail(ordersn)
    const why = order && endOf(order)
    if (why) return { why }
    if (order && isPaid(order)) return 'paid'
  }
  return 'unknown'
}

/**
 * Pays through a provider of the phone. It ends when the payer has moved on or can try again; the
 * panel that started it may be gone by then. Nothing is ordered that the phone cannot pay, and nothing
 * counts as paid because the app says so.
 */
export const payInApp = ({
  channel,
  from,
  order,
  unlisted = false,
  paid,
  refused,
  thanks = '支付成功...',
  next,
  inPlace,
  close,
}: AppPayment) =>
  alone(async () => {
    const provider = await providerFor(channel)
    if (!provider) return

    const reply = await order()
    if (reply === null)
      return unlisted ? showToast('未收到下单结果，请重试') : go2Orders(from, close)
    if (!reply || !succeeded(reply)) {
      if (reply) showToast(reply.msg || '请求支付业务逻辑处理失败.')
      return void (await refused?.())
    }
    const { charge, ordersn } = reply
    const said = await pay(provider, charge)
    // Who has gone on while the order was built pays, and reads how it went, where they are now.
    const here = fromHere()
    const result = pageUrl('pages/paysuccess', { s: ordersn })
    const outcome =
      said === 'unknown' ? await whileLoading('支付结果确认中...', () => askOutcome(ordersn)) : said
    if (outcome === 'cancelled') return showToast('支付已取消')
    if (outcome === 'unknown') {
      close?.()
      showToast('暂未收到支付结果，请勿重复付款')
      // That page tells once it is clear.
      return here.open(result)
    }
    if (typeof outcome === 'object') {
      close?.()
      showToast(outcome.why)
      return refused?.()
    }
    paid?.()
    tellPaid()
    showToast(thanks)
    await sleep(READING)
    if (next === null) return
    const place = next ?? result
    if (!inPlace || !from.replace(place)) here.open(place)
  })

export interface TransferPayment extends Pick<AppPayment, 'from' | 'close'> {
  order: () => Promise<OrderCharge | null>
  /** Said while it goes on; nothing else can be tapped meanwhile. */
  waiting: string
  thanks: string
  /** Said when the service says no without a word. */
  refused?: string
}

/** Orders what a transfer has paid for. Gives whether it was taken; nothing when no answer came. */
export async function payByTransfer({
  from,
  order,
  waiting,
  thanks,
  refused,
  close,
}: TransferPayment): Promise<boolean | undefined> {
  return alone(async () => {
    const reply = await whileLoading(waiting, order)
    if (!reply) {
      await go2Orders(from, close)
      return undefined
    }
    const text = succeeded(reply) ? thanks : reply.msg || refused
    if (text) showToast(text)
    return succeeded(reply)
  })
}
