import { chargeFor, phoneOffers, redeemCharge, simulate } from './simulator'

export type PaymentProvider = 'alipay' | 'wxpay'

/** With `unknown` the money may have gone through: only the service can tell. */
export type PaymentOutcome = 'paid' | 'cancelled' | 'unknown'

const NAMES: Record<PaymentProvider, string> = { alipay: '支付宝', wxpay: '微信支付' }

/** The payment providers on this phone. */
export async function paymentProviders(): Promise<string[]> {
  return phoneOffers('payment')
}

/**
 * Pays with the order information of the service, and tells what the provider says of it. Failed and
 * cancelled come out the same: nothing was paid.
 */
export async function pay(provider: PaymentProvider, orderInfo: string): Promise<PaymentOutcome> {
  const charge = await chargeFor(orderInfo).catch(() => null)
  if (charge === null) return 'cancelled'
  // The service has taken the charge back, and knows why.
  if (!charge) return 'unknown'
  const text = `${charge.title} ¥${charge.amount.toFixed(2)}`
  const outcome = await simulate({ title: NAMES[provider], text })
  if (outcome !== 'done') return 'cancelled'
  // From here on the provider has the money, whatever becomes of its word.
  return (await redeemCharge(orderInfo).catch(() => false)) ? 'paid' : 'unknown'
}
