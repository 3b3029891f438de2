import { APIPATH } from '@/libs/config'
import {
  ask,
  call,
  isInterrupted,
  showRefusal,
  showToast,
  succeeded,
  write,
  type Amount,
  type CallOptions,
} from '@/libs/core'
import { randomId } from '@/platform/ids'
import { whileLoading } from '@/platform/notice'
import type { Address } from '@/state/userRecord'
import type { Certificate, OrderCharge, OrderRecord, PayChoice, RemarkField } from './orderRecord'

/** Requests that create, pay, load and change orders. */

/* Loading an order shows no message if it fails, because the page shows that there is no order. */

/** Returns false if the service sends no order, and null if there was no response. */
async function readOrder<Found extends { items: unknown[] } = OrderRecord>(
  path: string,
  body: object,
  options?: CallOptions,
): Promise<Found | false | null> {
  const reply = await ask<{ order?: Found }>(path, body, options)
  if (!reply) return null
  const order = succeeded(reply) && reply.order
  return order ? { ...order, items: order.items ?? [] } : false
}

/** Loads one of the user's orders. `issegs` is 1 for an archived order. */
export const myOrder = (place: { id: number; issegs: number }) =>
  readOrder(APIPATH.user_myorder, place)

export const orderDetail = (ordersn: string) =>
  readOrder(APIPATH.user_orddetail, { s: ordersn }, { handlesFailure: true })

/** Loads the user's latest orders of a kind, the newest first. */
export async function latestOrders(optype: number): Promise<OrderRecord[] | undefined> {
  const body = { query: '', status: -1, optype, issegs: 0, start: 0, limit: 20 }
  const options = { fail: false, handlesFailure: true } as const
  const reply = await call<{ list?: OrderRecord[] }>(APIPATH.user_order, body, options)
  return reply?.list?.map((order) => ({ ...order, items: order.items ?? [] }))
}

/** Loads the order behind a payment certificate. The key consists of three numbers, separated by ";". */
export const paycertify = (body: { s: string }) =>
  readOrder<Certificate>(APIPATH.user_paycertify, body)

/* Changes return whether they succeeded, and show the reason if they failed. */

const unsaved = { fail: '网络抖了一下,请重试.' }
const unasked = { fail: '网络出现了波动,请重试' }

/** Deletes an unpaid order. `s` contains the order id, the user id and `issegs`, each followed by ";". */
export const doDelete = (body: { s: string }) => write(APIPATH.user_orderdelete, body)

export async function editAddress(body: { id: number; address: Address }): Promise<boolean> {
  const done = await write(APIPATH.user_orderaddress, body, unsaved)
  if (done) showToast('订单配送地址编辑成功!')
  return done
}

export async function setOrderRemark(body: {
  id: number
  remark: string
  remarks: RemarkField[]
}): Promise<boolean> {
  const done = await write(APIPATH.user_oremark, body, unsaved)
  if (done) showToast('订单备注修改成功!')
  return done
}

export const applyRefunds = (id: number, remark: string) =>
  write(APIPATH.idols_applyrefund, { id, remark }, unasked)

export const cancelRefunds = (id: number) => write(APIPATH.idols_cancelrefund, { id }, unasked)

/** Changes a wish and the contact details of its owner. */
export const changeWish = (body: { id: number; remark: string; weixin: string; phone: string }) =>
  write(APIPATH.wishs_dosave, body, { fail: '网络发送抖动,请重试.' })

/* Payment */

/**
 * Creates an order. Returns the response, even a refusal, or null if there was none; the caller reports both. Each call
 * creates a new order, except a second one with the same transfer screenshot. If the network repeats a request, there
 * is still only one order.
 */
export async function placeOrder(path: string, body: object): Promise<OrderCharge | null> {
  const { eftimg = randomId() } = body as { eftimg?: string }
  const order = { ...body, _once_: eftimg }
  const reply = await ask<OrderCharge>(path, order, { fail: false, isWrite: true })
  // The sign-in has expired, so there is certainly no order.
  if (!reply && isInterrupted()) return { code: 1, msg: '登录已失效,请重新登录' } as OrderCharge
  return reply ?? null
}

/** Orders coins. */
export const buildOrder = (body: PayChoice & { remark: string; goodsid: number; nsize: Amount }) =>
  placeOrder(APIPATH.payment_build, body)

/** Requests a new charge for an unpaid order. */
export async function doContinuePay(
  body: PayChoice & { orderid: number },
): Promise<OrderCharge | false> {
  const reply = await call<OrderCharge>(APIPATH.user_conpay, body, {
    handlesFailure: true,
    fail: '网络发送抖动,请重试.',
  })
  return reply ?? false
}

/** The public part of an order, for everybody who knows its number. */
export interface FoundOrder {
  id: number
  /** The buyer. Missing after their account was deleted. */
  user?: { nick: string }
  /** The buyer's linked accounts on other platforms. */
  link?: { pf: string }[]
  addtime: number
  amount: number
  title: string
}

/** Finds the buyer of an order by its number at the payment provider. Shows a refusal and returns undefined. */
export async function findBuyer(ordersn: string): Promise<{ user?: FoundOrder } | undefined> {
  const reply = await whileLoading('数据加载中...', () =>
    ask<{ user?: FoundOrder }>(APIPATH.user_order_user, { ordersn }, { handlesFailure: true }),
  )
  if (succeeded(reply)) return reply
  showRefusal(reply, '网络发送异常,请重试.')
  return undefined
}
