import { chargeFor, providersOf, redeemCharge, simulate } from './simulator'

export type PaymentProvider = 'alipay' | 'wxpay'

/** With `unknown`, the money may have been paid: only the service knows. */
export type PaymentOutcome = 'paid' | 'cancelled' | 'unknown'

const NAMES: Record<PaymentProvider, string> = { alipay: '支付宝', wxpay: '微信支付' }

/** Returns the payment providers on this phone. */
export async function paymentProviders(): Promise<string[]> {
  return providersOf('payment')
}

/**
 * Pays with the service's order information and returns the provider's result. A failed payment counts as cancelled,
 * because nothing was paid in either case.
 */
export async function pay(provider: PaymentProvider, orderInfo: string): Promise<PaymentOutcome> {
  const charge = await chargeFor(orderInfo).catch(() => null)
  if (charge === null) return 'cancelled'
  // The service has withdrawn the charge, and knows the reason.
  if (!charge) return 'unknown'
  const text = `${charge.title} ¥${charge.amount.toFixed(2)}`
  const outcome = await simulate({ title: NAMES[provider], text })
  if (outcome !== 'done') return 'cancelled'
  // From here on the provider has the money, even if its confirmation is lost.
  return (await redeemCharge(orderInfo).catch(() => false)) ? 'paid' : 'unknown'
}
