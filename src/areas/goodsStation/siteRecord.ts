import type { OrderLine } from '@/areas/order/orderRecord'

/** Orders of the warehouse that stores and ships for its customers. */

export const SHIPPING = 1
export const STORAGE = 2
export const FREIGHT = 3

/** Warehouse states: what has come is not told yet, told, and anything else done. */
export const NOT_TOLD = 0
export const TOLD = 1

/** The parcel in which something comes to the warehouse. */
export interface Inbound {
  /** The courier's code and name. */
  express: string
  expressco: string
  trackno: string
}

/** Something that the customer sends in. */
export interface StationItem {
  id: number
  goods: string
  remark: string
  logistics: Inbound | null
}

/** The goods whose freight was paid. */
export interface FreightDetail {
  ordersn: string
  items: Pick<OrderLine, 'ads' | 'name' | 'nums' | 'amount'>[]
}

export interface StationOrder {
  orderid: number
  ordersn: string
  ostype: number
  amount: number
  discount: number
  addtime: number
  /** 1 while it is in force, else refunded. */
  lstatus: number
  ostatus: number
  /** How things are put together. */
  remark: string
  /** Where the list of recipients lies. */
  waybill: string
  items: StationItem[] | FreightDetail
}

/** A parcel that the warehouse has sent. */
export interface Shipment {
  realname: string
  phone: string
  shipname: string
  address: string
  shipno: string
}

export const itemsOf = ({ items }: StationOrder): StationItem[] =>
  Array.isArray(items) ? items : []

/** Why the warehouse can't begin yet. */
export function notifyObstacle(order: StationOrder): string | undefined {
  if (!itemsOf(order).length) return '请先提交代发/寄存物品.'
  if (order.ostype !== SHIPPING) return undefined
  if (!order.remark) return '请填写装配要求,再通知发货哟.'
  return order.waybill ? undefined : '请先提交发货单'
}
