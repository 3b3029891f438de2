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

/** Service calls about orders, and those that order and pay. */

/* Reading an order says nothing when it fails: the page shows that there is none. */

/** False when there is no such order, null when no answer came. */
async function readOrder<Found = OrderRecord>(
  path: string,
  body: object,
  options?: CallOptions,
): Promise<Found | false | null> {
  const reply = await ask<{ order?: Found }>(path, body, options)
  if (!reply) return null
  return (succeeded(reply) && reply.order) || false
}

/** One of the user's orders; `issegs` says whether it lies in the archive. */
export const myOrder = (place: { id: number; issegs: number }) =>
  readOrder(APIPATH.user_myorder, place)

export const orderDetail = (ordersn: string) =>
  readOrder(APIPATH.user_orddetail, { s: ordersn }, { handlesFailure: true })

/** The order behind a payment certificate; its key is three numbers with ";" between them. */
export const paycertify = (body: { s: string }) =>
  readOrder<Certificate>(APIPATH.user_paycertify, body)

/* Changes give whether they were made, and show why not. */

const unsaved = { fail: '网络抖了一下,请重试.' }
const unasked = { fail: '网络出现了波动,请重试' }

/** Deletes an order that was never paid. `s` is its id, its owner and `issegs`, a ";" after each. */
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

/** Changes the wish of a wish-box order, and how its buyer can be reached. */
export const changeWish = (body: { id: number; remark: string; weixin: string; phone: string }) =>
  write(APIPATH.wishs_dosave, body, { fail: '网络发送抖动,请重试.' })

/* Payment */

/**
 * Orders something. Gives whatever the service answered, null for nothing; the payment tells either. A second
 * try is an order of its own, but what the network repeats is none, nor what the same transfer has paid for.
 */
export async function placeOrder(path: string, body: object): Promise<OrderCharge | null> {
  const { eftimg = randomId() } = body as { eftimg?: string }
  const order = { ...body, _once_: eftimg }
  const reply = await ask<OrderCharge>(path, order, { fail: false, isWrite: true })
  // Then it is clear that there is none.
  if (!reply && isInterrupted()) return { code: 1, msg: '登录已失效,请重新登录' } as OrderCharge
  return reply ?? null
}

/** Orders coins. */
export const buildOrder = (body: PayChoice & { remark: string; goodsid: number; nsize: Amount }) =>
  placeOrder(APIPATH.payment_build, body)

/** Asks for a fresh charge, with which an unpaid order is paid. */
export async function doContinuePay(
  body: PayChoice & { orderid: number },
): Promise<OrderCharge | false> {
  const reply = await call<OrderCharge>(APIPATH.user_conpay, body, {
    handlesFailure: true,
    fail: '网络发送抖动,请重试.',
  })
  return reply ?? false
}

/** An order, as much as everybody may know who has its number. */
export interface FoundOrder {
  id: number
  user: { nick: string }
  /** The outside accounts of the buyer, by the names of their platforms. */
  link?: { pf: string }[]
  addtime: number
  amount: number
  title: string
}

/** Tells who has bought an order, by its number at the payment provider; nothing when it was refused. */
export async function findBuyer(ordersn: string): Promise<{ user?: FoundOrder } | undefined> {
  const reply = await whileLoading('数据加载中...', () =>
    ask<{ user?: FoundOrder }>(APIPATH.user_order_user, { ordersn }),
  )
  if (succeeded(reply)) return reply
  showRefusal(reply, '网络发送异常,请重试.')
  return undefined
}
