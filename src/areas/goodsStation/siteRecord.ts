import { PAID, REFUNDED, type OrderLine } from '@/areas/order/orderRecord'
import { kmallType } from '@/libs/constants'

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

/** Words of the number or the title, and a status as in the list of all orders; -1 for all. */
export interface StationSearch {
  query?: string
  status?: number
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

export const titleOf = (ostype: number) => `Kiv货站${kmallType[ostype]?.name ?? ''}`

/** Whether an order matches a search. The service always sends all orders. */
export const isFound = (
  { ordersn, ostype, lstatus }: StationOrder,
  { query = '', status = -1 }: StationSearch,
) =>
  [ordersn, titleOf(ostype)].some((words) => words.includes(query)) &&
  (status < 0 || status === (lstatus === PAID ? PAID : REFUNDED))

/** Why the warehouse can't begin yet. */
export function notifyObstacle(order: StationOrder): string | undefined {
  if (!itemsOf(order).length) return '请先提交代发/寄存物品.'
  if (order.ostype !== SHIPPING) return undefined
  if (!order.remark) return '请填写装配要求,再通知发货哟.'
  return order.waybill ? undefined : '请先提交发货单'
}
