import type { ResourceCartEntry } from '@/areas/resource/resourceRecord'
import { APIPATH } from '@/libs/config'
import { ask, succeeded, type Amount } from '@/libs/core'
import type { PayChoice } from './orderRecord'
import { placeOrder } from './orderService'

/** Prices and orders of support placements, and orders of charity. None of these says anything. */

/** Prices by the id of the resource; -1 for one that can't be ordered any more. */
export type ResourcePrices = Record<string, Amount>

/** What the resources cost this user now; null when the prices don't come. */
export async function loadPrices(body: { resourceids: string }): Promise<ResourcePrices | null> {
  const reply = await ask<{ prices: ResourcePrices }>(APIPATH.order_prices, body)
  return succeeded(reply) ? reply.prices : null
}

type ResourceNotes = Pick<ResourceCartEntry, 'unit' | 'typens' | 'adress' | 'iscdate'>

/** What resources say of themselves, by their id. */
export async function getByIds(ids: number[]): Promise<Record<string, ResourceNotes>> {
  const body = { ids: ids.join(',') }
  const reply = await ask<{ maper: Record<string, ResourceNotes> }>(APIPATH.resource_items, body)
  return succeeded(reply) ? reply.maper : {}
}

/** The picture of a transfer as the service keeps it, and the number that it read off it. */
export interface Screenshot {
  eftimg: string
  serialno: string
}

export interface ResourceOrder extends PayChoice, Partial<Screenshot> {
  items: ResourceCartEntry[]
}

export const buildOrder = (order: ResourceOrder) => placeOrder(APIPATH.order_build, order)

export const benefitOrder = (order: object) => placeOrder(APIPATH.benefit_order, order)

/** Pays an unpaid order by the screenshot of a transfer. */
export const etfpayOrder = (payment: Screenshot & Partial<PayChoice> & { id: number }) =>
  placeOrder(APIPATH.user_etfpay, payment)
