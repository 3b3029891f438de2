import type { ResourceCartEntry } from '@/areas/resource/resourceRecord'
import { APIPATH } from '@/libs/config'
import { ask, succeeded } from '@/libs/core'
import type { PayChoice } from './orderRecord'
import { placeOrder } from './orderService'

/** Prices and orders of support placements, and charity orders. These functions show no messages. */

/** Prices by id of the placement; -1 if it can't be ordered any more. */
export type ResourcePrices = Record<string, number>

/** Loads the current prices for this user. Returns null if that fails. */
export async function loadPrices(body: { resourceids: string }): Promise<ResourcePrices | null> {
  const reply = await ask<{ prices: ResourcePrices }>(APIPATH.order_prices, body)
  return succeeded(reply) ? reply.prices : null
}

type ResourceNotes = Pick<ResourceCartEntry, 'unit' | 'typens' | 'adress' | 'iscdate'>

/** Loads further details of placements, by their ids. */
export async function getByIds(ids: number[]): Promise<Record<string, ResourceNotes>> {
  const body = { ids: ids.join(',') }
  const reply = await ask<{ maper: Record<string, ResourceNotes> }>(APIPATH.resource_items, body)
  return succeeded(reply) ? reply.maper : {}
}

/** The uploaded screenshot of a transfer, and the transfer number that the service read from it. */
export interface Screenshot {
  eftimg: string
  serialno: string
}

export interface ResourceOrder extends PayChoice, Partial<Screenshot> {
  items: ResourceCartEntry[]
}

export const buildOrder = (order: ResourceOrder) => placeOrder(APIPATH.order_build, order)

export const benefitOrder = (order: object) => placeOrder(APIPATH.benefit_order, order)

/** Pays an unpaid order with the screenshot of a transfer. */
export const etfpayOrder = (payment: Screenshot & Partial<PayChoice> & { id: number }) =>
  placeOrder(APIPATH.user_etfpay, payment)
