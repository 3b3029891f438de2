import type { OrderRecord } from '@/areas/order/orderRecord'
import { APIPATH } from '@/libs/config'
import { write } from '@/libs/core'
import type { Attached } from './ticketRecord'

declare module '@/platform/storage' {
  interface Stored {
    /** Order that a complaint is about, handed over by the order page. */
    _orderData_: OrderRecord
  }
}

/** Messages to customer service. Each function returns whether the service accepted the message. */

const FAILED = { fail: '服务器忙,请稍后再试.' }

export const doEvent = (
  ticket: { orderid: number; title: string; data: string; categoryid: number } & Attached,
) => write(APIPATH.hcenter_publish, ticket, FAILED)

export const doReply = (reply: { eventid: number; data: string } & Attached) =>
  write(APIPATH.hcenter_doreply, reply, FAILED)

/** Asks customer service to decide about the buyer's refund request. */
export const doNotify = (ticket: { eventid: number }) =>
  write(APIPATH.hcenter_donotify, ticket, FAILED)
