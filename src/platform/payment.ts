import { chargeFor, phoneOffers, redeemCharge, simulate } from './simulator'

export type PaymentProvider = 'alipay' | 'wxpay'

const NAMES: Record<PaymentProvider, string> = { alipay: '支付宝', wxpay: '微信支付' }

/** The payment providers on this phone. */
export async function paymentProviders(): Promise<string[]> {
  return phoneOffers('payment')
}

/**
 * Starts a payment with the order information of the service, and tells whether the provider reported
 * success. Failed and cancelled come out the same.
 */
export async function pay(provider: PaymentProvider, orderInfo: string): Promise<boolean> {
  const charge = await chargeFor(orderInfo)
  if (!charge) return false
  const text = `${charge.title} ¥${charge.amount.toFixed(2)}`
  const outcome = await simulate({ title: NAMES[provider], text })
  return outcome === 'done' && (await redeemCharge(orderInfo))
}
