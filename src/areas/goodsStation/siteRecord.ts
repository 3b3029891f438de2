import {
  IN_REVIEW,
  PAID,
  REFUNDED,
  type OrderLine,
  type OrderRecord,
} from '@/areas/order/orderRecord'
import { kmallType } from '@/libs/constants'

/** Orders of the goods station, a warehouse that stores and ships items for its customers. */

export const SHIPPING = 1
export const STORAGE = 2
export const FREIGHT = 3

/** Warehouse states: not notified yet, and notified. Any other value means that the work is done. */
export const NOT_NOTIFIED = 0
export const NOTIFIED = 1

/** Parcel in which a customer sends an item to the warehouse. */
export interface Inbound {
  /** Code and name of the courier. */
  express: string
  expressco: string
  trackno: string
}

/** An item that the customer sends to the warehouse. */
export interface StationItem {
  id: number
  goods: string
  remark: string
  logistics: Inbound | null
}

/** Goods whose shipping fee was paid. */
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
  /** 1 while the order is valid. Any other value means that it was refunded. */
  lstatus: number
  ostatus: number
  /** Instructions for packing. */
  remark: string
  /** Path of the file with the recipients. */
  waybill: string
  items: StationItem[] | FreightDetail
}

/** Text in the order number or title, and a status as in the list of all orders (-1 for all). */
export interface StationSearch {
  query?: string
  status?: number
}

/** A parcel shipped by the warehouse. */
export interface Shipment {
  realname: string
  phone: string
  shipname: string
  address: string
  shipno: string
}

/** Whether the freight of a custom order can be paid. The transfer for the order itself may still be in review. */
export const takesFreight = ({ status, channel }: Pick<OrderRecord, 'status' | 'channel'>) =>
  status === PAID || (status === IN_REVIEW && channel === 'transfer')

export const itemsOf = ({ items }: StationOrder): StationItem[] =>
  Array.isArray(items) ? items : []

export const titleOf = (ostype: number) => `Kiv货站${kmallType[ostype]?.name ?? ''}`

/** Whether an order matches a search. The service always sends all orders. */
export const isFound = (
  { ordersn, ostype, lstatus }: StationOrder,
  { query = '', status = -1 }: StationSearch,
) =>
  [ordersn ?? '', titleOf(ostype)].some((words) => words.includes(query)) &&
  (status < 0 || status === (lstatus === PAID ? PAID : REFUNDED))

/** Returns why the warehouse can't start yet, if so. */
export function notifyObstacle(order: StationOrder): string | undefined {
  if (!itemsOf(order).length) return '请先提交代发/寄存物品.'
  if (order.ostype !== SHIPPING) return undefined
  if (!order.remark) return '请填写装配要求,再通知发货哟.'
  return order.waybill ? undefined : '请先提交发货单'
}
