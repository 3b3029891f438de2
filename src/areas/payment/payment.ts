import type { OrderCharge } from '@/areas/order/orderRecord'
import type { Screenshot } from '@/areas/order/resourceOrderService'
import { ApiError, showToast, sleep, succeeded, writeLog, type Picture } from '@/libs/core'
import { upfile } from '@/libs/startup'
import { emit } from '@/platform/events'
import { hideLoading, showLoading } from '@/platform/notice'
import { openPage } from '@/platform/pages'
import { pay, paymentProviders, type PaymentProvider } from '@/platform/payment'

declare module '@/platform/events' {
  interface AppEvents {
    /** The payment provider has the money for an order. */
    onOrderPaid: void
  }
}

/** What the payer has chosen, as every order builder takes it. */
export interface PayChoice {
  paytype: number
  channel: string
  /** The discount card, 0 for none. */
  vcardid?: number
}

interface AppPayment {
  channel: string
  /** Builds the order, or opens an unpaid one again. */
  order: () => Promise<OrderCharge | null | false>
  /** The provider has the charge; the outcome is still open. */
  started?: () => void
  /** Said when the money has gone through. */
  thanks?: string
  /** Where the payer goes then; to the payment-success page if nothing else is said. */
  next?: (ordersn: string) => void | Promise<void>
}

/** How long a payer can read the thanks before the next page opens. */
const READING = 2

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

/**
 * Pays through a provider of the phone. It ends when the payer has moved on or can try again; the
 * panel that started it may be gone by then. Nothing is ordered that the phone cannot pay, and nothing
 * counts as paid because the app says so.
 */
export async function payInApp({
  channel,
  order,
  started,
  thanks = '支付成功...',
  next = (ordersn) => void openPage('/pages/paysuccess', { s: ordersn }),
}: AppPayment): Promise<boolean> {
  const provider = await providerFor(channel)
  if (!provider) return false

  const reply = await order()
  if (!reply || Number(reply.code) !== 0) {
    showToast((reply && reply.msg) || '请求支付业务逻辑处理失败.')
    return false
  }
  const paid = pay(provider, reply.charge).catch((error) => {
    writeLog(1, error)
    return false
  })
  started?.()
  if (!(await paid)) {
    showToast('支付已取消')
    return false
  }
  emit('onOrderPaid')
  showToast(thanks)
  await sleep(READING)
  await next(reply.ordersn)
  return true
}

interface TransferPayment {
  /** The screenshot of the transfer, as it was picked. */
  image: Picture
  order: (screenshot: Screenshot) => Promise<OrderCharge | null>
  /** Said while it goes on; nothing else can be tapped meanwhile. */
  waiting: string
  thanks: string
  /** Said when the picture does not arrive, and when the service says no without a word. */
  failed: string
  refused?: string
}

/** Pays by the screenshot of a transfer, which staff then look at. Gives whether it was taken. */
export async function payByTransfer(payment: TransferPayment): Promise<boolean> {
  const { image, order, waiting, thanks, failed, refused } = payment
  const end = (text?: string) => (text ? showToast(text) : void hideLoading())
  void showLoading(waiting)
  try {
    const { thumb, serialno } = await upfile(image, 'eftimg')
    if (!thumb || !serialno) throw new ApiError(500, '网络发生抖动,请重试.')
    const reply = await order({ eftimg: thumb, serialno })
    end(succeeded(reply) ? thanks : reply?.msg || refused)
    return succeeded(reply)
  } catch (error) {
    writeLog(3, error)
    end(error instanceof ApiError ? error.msg : failed)
    return false
  }
}
