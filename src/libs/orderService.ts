import type { Advert, SentIdCard } from '@/state/userSrv'
import type { TypedCode } from './accountService'
import { APIPATH } from './config'
import { ask, call, succeeded } from './core'
import type { OrderCharge, OrderRecord } from './orderRecord'

/** Service calls about orders and what many areas share. */

/** The adverts of a place: 1 splash, 3 home carousel, 4 home banner. False when they don't come. */
export async function ads(ostype: number): Promise<Advert[] | false> {
  const reply = await ask<{ ads: Advert[] }>(APIPATH.ads_lists, { ostype })
  return succeeded(reply) && (reply.ads ?? [])
}

/** The user's own real-name record, in full; null without one. */
export async function smIdCard(): Promise<SentIdCard | null> {
  const reply = await ask<{ data?: SentIdCard }>(APIPATH.certify_idcard, {}, { ofUser: true })
  return (succeeded(reply) && reply.data) || null
}

/** What the form of the payout account sends. A field that stays as it is comes empty. */
export interface PayoutChange extends TypedCode {
  alipay: string
  aliname: string
  bankname: string
  bankno: string
}

/** Changes where withdrawals are paid to. */
export async function smPayment(body: PayoutChange): Promise<boolean> {
  return !!(await call(APIPATH.certify_payment, body, { fail: '网络出现抖动,请重试' }))
}

/** Builds an order of coins. Gives the reply whatever it says; the payment panel judges it. */
export async function buildOrder(body: object): Promise<OrderCharge | null> {
  return (await ask<OrderCharge>('/payment/build', body)) ?? null
}

/** Asks for a fresh charge for an unpaid order. */
export async function doContinuePay(body: object): Promise<OrderCharge | false> {
  const fail = '网络发送抖动,请重试.'
  return (await call<OrderCharge>(APIPATH.user_conpay, body, { fail })) ?? false
}

/** One order by its number. */
export async function orderDetail(ordersn: string): Promise<OrderRecord | false> {
  const reply = await ask<{ order: OrderRecord }>(APIPATH.user_orddetail, { s: ordersn })
  return succeeded(reply) && reply.order
}
