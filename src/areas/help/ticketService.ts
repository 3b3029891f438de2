import type { OrderRecord } from '@/areas/order/orderRecord'
import { APIPATH } from '@/libs/config'
import { write } from '@/libs/core'
import type { Attached } from './ticketRecord'

declare module '@/platform/storage' {
  interface Stored {
    /** An order page hands over the order that a complaint is about. */
    _orderData_: OrderRecord
  }
}

/** What people write to customer service. Each gives whether it was taken. */

const FAILED = { fail: '服务器忙,请稍后再试.' }

export const doEvent = (
  ticket: { orderid: number; title: string; data: string; categoryid: number } & Attached,
) => write(APIPATH.hcenter_publish, ticket, FAILED)

export const doReply = (reply: { eventid: number; data: string } & Attached) =>
  write(APIPATH.hcenter_doreply, reply, FAILED)

/** The buyer asks customer service to decide about a refund. */
export const doNotify = (ticket: { eventid: number }) =>
  write(APIPATH.hcenter_donotify, ticket, FAILED)
