import { APIPATH } from './config'
import { ask } from './core'
import type { OrderCharge } from './orderRecord'

/** Orders of support placements and of charity. Each gives the reply whatever it says, null for none. */

const post = async (path: string, body: object) => (await ask<OrderCharge>(path, body)) ?? null

export const buildOrder = (body: object) => post(APIPATH.order_build, body)

export const benefitOrder = (body: object) => post(APIPATH.benefit_order, body)

/** Pays an unpaid order by the screenshot of a transfer. */
export const etfpayOrder = (body: { eftimg: string; serialno: string; id: number }) =>
  post(APIPATH.user_etfpay, body)
