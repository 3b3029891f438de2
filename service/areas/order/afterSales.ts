import {
  closingReason,
  IN_REVIEW,
  canChangeAddress,
  KIND,
  LOST,
  MOST_REASON,
  MOST_REMARK,
  PAID,
  REFUNDING,
  type OrderRecord,
  type RemarkField,
} from '@/areas/order/orderRecord'
import type { Address } from '@/state/userRecord'
import { area, number, refuse, rowsOf, typedText } from '../../core/area'
import { beforeAccountDeletion } from '../../core/db'
import { receiveParcel, sendParcel } from '../../core/parcels'
import { addressText, chosenAddress } from '../user/addresses'
import {
  toBuyerView,
  changeOrder,
  findOrders,
  runEffects,
  interestsIn,
  ownOrder,
  notify,
  type Order,
} from './orders'

/** Everything that can happen to an order after payment: parcels, changes of address and remarks, refund requests. */

/**
 * Records the buyer's request for a refund. Requests for second-hand goods go to their seller (`REFUNDING`), all others
 * to a review. `endOrder` grants the refund, `rejectRefund` refuses it.
 */
export function requestRefund(
  order: Order,
  reason: string,
  {
    status = IN_REVIEW,
    eventid,
  }: { status?: typeof IN_REVIEW | typeof REFUNDING } & Pick<OrderRecord, 'eventid'> = {},
) {
  if (order.status !== PAID) refuse(closingReason(order) || '该订单无法申请退款')
  if (!reason.trim()) refuse('请输入退款原因')
  // An earlier ticket about the order, such as a complaint or a claim, is kept.
  changeOrder(order, { status, refund: reason.trim(), ...(eventid && { eventid }) })
  // With a ticket, those who decide have already been notified.
  if (!eventid) notify(order, 'refundAsked', reason.trim())
}

/** Ends a refund request without a refund and notifies everybody concerned of the reason. The order continues. */
export function resumeOrder(order: Order, why: string) {
  changeOrder(order, { status: PAID, refund: undefined })
  notify(order, 'goesOn', why)
  runEffects(order, 'resumed')
}

/** Withdraws or refuses a refund request. A request that a seller handles ends with its ticket instead. */
export function endRefundRequest(order: Order, why = '的买家已取消退款') {
  if (order.status === REFUNDING) refuse('请在退款进度中撤销退款')
  if (order.refund === undefined) refuse(closingReason(order) || '该订单没有申请退款')
  resumeOrder(order, why)
}

export const rejectRefund = (order: Order) => endRefundRequest(order, '的退款申请未通过')

/** Hands an order to a courier. The address can't be changed afterwards. */
export function shipOrder(order: Order, expressco: string, trackno: string) {
  const express = sendParcel(expressco, trackno)
  const logistics = [...(order.logistics ?? []), { express, trackno, link: '' }]
  changeOrder(order, { logistics, shipstatus: 1 })
  notify(order, 'shipped', express)
}

/** Marks an order as received. */
export function receiveOrder(order: Order) {
  order.logistics?.forEach(({ trackno }) => receiveParcel(trackno))
  changeOrder(order, { shipstatus: 2 })
}

/** Whether a refund decision or a shipment is still pending. */
function isUnderWay(order: Order): boolean {
  const { status, attchs, shipstatus, isaward, isrefunds } = toBuyerView(order)
  if (status !== PAID) return status === IN_REVIEW || status === REFUNDING
  // A lost auction stays open while its money can be refunded. A lost draw has nothing left to wait for.
  return !!attchs && !shipstatus && (isaward !== LOST || isrefunds === 1)
}

beforeAccountDeletion(({ id }) => {
  const [waiting] = findOrders((order) => order.userid === id && isUnderWay(order))
  if (waiting) refuse(`您的订单「${waiting.title}」尚未完成，完成后才能注销账号`)
})

/** Returns the seller's remark fields with the buyer's new values. */
function answered({ remarks }: Order, sent: unknown): RemarkField[] {
  const typed = rowsOf(sent)
  const fields = JSON.parse(remarks || '[]') as RemarkField[]
  const filled = fields.map((field, index) => ({
    ...field,
    value: typedText(typed[index]?.value, 200, field.name),
  }))
  const missing = filled.find(({ isempty, value }) => !isempty && !value)
  if (missing) refuse(`请填写“${missing.name}”备注信息`)
  return filled
}

/** Staff decide about refunds of these kinds. The other kinds have their own paths. */
const REVIEWED: number[] = [KIND.MALL, KIND.WISH]

area({
  '/user/order/editaddress': (call) => {
    const order = ownOrder(call)
    if (!order.attchs) refuse('该订单无需收货地址')
    if (!canChangeAddress(toBuyerView(order))) refuse('该订单无法修改收货地址')
    const address = chosenAddress(call)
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
      remark: typedText(call.body.remark, MOST_REMARK, '附加备注'),
      ...(remarks.length && { remarks: JSON.stringify(remarks) }),
    })
  },

  /** Requests a refund (status 1) or withdraws the request (status 0). */
  '/user/order/refunds': (call) => {
    const order = ownOrder(call)
    if (!REVIEWED.includes(order.optype)) refuse('该订单无法申请退款')
    if (!number(call.body.status)) return endRefundRequest(order)
    if (!toBuyerView(order).isrefunds) refuse('该订单无法申请退款')
    requestRefund(order, typedText(call.body.remark, MOST_REASON))
  },
})
