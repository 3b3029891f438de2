import {
  endOf,
  IN_REVIEW,
  isMovable,
  KIND,
  LOST,
  PAID,
  REFUNDING,
  type OrderRecord,
  type RemarkField,
} from '@/areas/order/orderRecord'
import type { Address } from '@/state/userRecord'
import { area, number, refuse, rowsOf, wordsOf, type Body } from '../../core/area'
import { beforeAccountDeletion } from '../../core/db'
import { receiveParcel, sendParcel } from '../../core/parcels'
import { addressText, ownAddress } from '../user/addresses'
import {
  asShown,
  changeOrder,
  findOrders,
  runEffects,
  interestsIn,
  ownOrder,
  notify,
  type Order,
} from './orders'

/** What happens to an order after it was paid: parcels, a new address, remarks, and money asked back. */

/**
 * The buyer wants the money back. Sellers of second-hand goods answer a request that is under way; all
 * others put the order in review. `endOrder` grants it, `rejectRefund` does not.
 */
export function requestRefund(
  order: Order,
  reason: string,
  {
    status = IN_REVIEW,
    eventid,
  }: { status?: typeof IN_REVIEW | typeof REFUNDING } & Pick<OrderRecord, 'eventid'> = {},
) {
  if (order.status !== PAID) refuse(endOf(order) || '该订单无法申请退款')
  if (!reason.trim()) refuse('请输入退款原因')
  // A complaint or a claim about the order keeps its ticket.
  changeOrder(order, { status, refund: reason.trim(), ...(eventid && { eventid }) })
  // Whoever has to answer a ticket knows of it.
  if (!eventid) notify(order, 'refundAsked', reason.trim())
}

/** Nothing comes of the request for a refund, and everybody hears why: the order goes on. */
export function resumeOrder(order: Order, why: string) {
  changeOrder(order, { status: PAID, refund: undefined })
  notify(order, 'goesOn', why)
  runEffects(order, 'resumed')
}

/** The request for a refund ends. One that the seller answers does so with its ticket. */
export function endRefundRequest(order: Order, why = '的买家已取消退款') {
  if (order.status === REFUNDING) refuse('请在退款进度中撤销退款')
  if (order.refund === undefined) refuse(endOf(order) || '该订单没有申请退款')
  resumeOrder(order, why)
}

/** Who could give the money back does not. */
export const rejectRefund = (order: Order) => endRefundRequest(order, '的退款申请未通过')

/** Hands an order to a courier. From then on its address stays. */
export function shipOrder(order: Order, expressco: string, trackno: string) {
  const express = sendParcel(expressco, trackno)
  const logistics = [...(order.logistics ?? []), { express, trackno, link: '' }]
  changeOrder(order, { logistics, shipstatus: 1 })
  notify(order, 'shipped', express)
}

/** The buyer has the parcel. */
export function receiveOrder(order: Order) {
  order.logistics?.forEach(({ trackno }) => receiveParcel(trackno))
  changeOrder(order, { shipstatus: 2 })
}

/** Somebody has yet to decide about its money, or to send it. */
function isUnderWay(order: Order): boolean {
  const { status, attchs, shipstatus, isaward, isrefunds } = asShown(order)
  if (status !== PAID) return status === IN_REVIEW || status === REFUNDING
  // Who lost an auction still has money in it; who drew a blank has nothing to wait for.
  return !!attchs && !shipstatus && (isaward !== LOST || isrefunds === 1)
}

beforeAccountDeletion(({ id }) => {
  const [waiting] = findOrders((order) => order.userid === id && isUnderWay(order))
  if (waiting) refuse(`您的订单「${waiting.title}」尚未完成，完成后才能注销账号`)
})

/** The fields that the seller asked for, with what the buyer has typed now. */
function answered({ remarks }: Order, sent: unknown): RemarkField[] {
  const typed = rowsOf(sent)
  const fields = JSON.parse(remarks || '[]') as RemarkField[]
  const filled = fields.map((field, index) => ({
    ...field,
    value: wordsOf(typed[index]?.value, 200),
  }))
  const missing = filled.find(({ isempty, value }) => !isempty && !value)
  if (missing) refuse(`请填写“${missing.name}”备注信息`)
  return filled
}

/** Staff decide about the refunds of these. All other kinds have paths of their own. */
const REVIEWED: number[] = [KIND.MALL, KIND.WISH]

area({
  '/user/order/editaddress': (call) => {
    const order = ownOrder(call)
    if (!order.attchs) refuse('该订单无需收货地址')
    if (!isMovable(asShown(order))) refuse('该订单无法修改收货地址')
    const address = ownAddress(call.me, (call.body.address as Body | undefined)?.id)
    const attchs = addressText(address)
    if (attchs === order.attchs) return
    const before = JSON.parse(order.attchs) as Address
    for (const { freight } of interestsIn(order)) {
      const isDearer = freight && freight(order, address) > freight(order, before)
      if (isDearer) refuse('寄往该地区的运费更高，无法修改')
    }
    for (const { moved } of interestsIn(order)) moved?.(order, address)
    changeOrder(order, { attchs })
    notify(order, 'moved')
  },

  '/user/order/remark': (call) => {
    const order = ownOrder(call)
    const remarks = answered(order, call.body.remarks)
    changeOrder(order, {
      remark: wordsOf(call.body.remark),
      ...(remarks.length && { remarks: JSON.stringify(remarks) }),
    })
  },

  /** Asks for a refund (1), or no longer (0). */
  '/user/order/refunds': (call) => {
    const order = ownOrder(call)
    if (!REVIEWED.includes(order.optype)) refuse('该订单无法申请退款')
    if (!number(call.body.status)) return endRefundRequest(order)
    if (!asShown(order).isrefunds) refuse('该订单无法申请退款')
    requestRefund(order, wordsOf(call.body.remark, 140))
  },
})
