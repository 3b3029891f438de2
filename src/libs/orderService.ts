import type { Advert } from '@/state/userSrv'
import { APIPATH } from './config'
import { ask, call, succeeded } from './core'
import type { OrderCharge, OrderRecord } from './orderRecord'

/** Service calls about orders and what many areas share. */

/** The adverts of a place: 1 splash, 3 home carousel, 4 home banner. False when they don't come. */
export async function ads(ostype: number): Promise<Advert[] | false> {
  const reply = await ask<{ ads: Advert[] }>(APIPATH.ads_lists, { ostype })
  return succeeded(reply) && (reply.ads ?? [])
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
