import type { PayChoice } from '@/areas/order/orderRecord'
import { placeOrder } from '@/areas/order/orderService'
import { APIPATH } from '@/libs/config'
import { ask, submit, succeeded, write, type Amount } from '@/libs/core'
import type { Address } from '@/state/userRecord'
import { withCode } from './openingCode'
import type { ProjectRemark } from './projectRecord'

/** Requests about funding projects that store nothing in the state. */

/* Supporters. */

/**
 * Loads how many pieces of a project's goods the user has bought, by goods id. A failure stays silent, because the service
 * checks the limits again when it receives the order.
 */
export async function buyStats(yyaid: number): Promise<Record<number, number>> {
  const reply = await ask<{ stats: Record<number, number> }>(
    APIPATH.idols_stats,
    withCode({ yyaid }),
    { handlesFailure: true },
  )
  return (succeeded(reply) && reply.stats) || {}
}

/** One of the goods that a supporter chose. The project's page, the checkout and the order use the same record. */
export interface BasketEntry {
  /** Goods id. */
  id: number
  nums: number
  name: string
  icon: string
  price: number
  remark: string
}

/** Fields that every checkout of a project sends. */
export interface ProjectOrder extends PayChoice {
  yyaid: number
  /** Empty if nothing is shipped, null if the checkout never asks for an address. */
  address: Address | [] | null
  remarks: (ProjectRemark & { value: string })[]
}

interface GoodsOrder extends ProjectOrder {
  /** The service refuses the order if the name of an item has changed. */
  items: BasketEntry[]
  /** 2 with the guarantee, otherwise 0. */
  security: 0 | 2
}

export const buildOrder = (body: GoodsOrder) => placeOrder(APIPATH.idols_build, withCode(body))

/** Places a bid of `nums` steps. */
export const auctionOrder = (
  body: ProjectOrder &
    Pick<GoodsOrder, 'items'> & { amount: Amount; goodsid: number; nums: number },
) => placeOrder(APIPATH.auction_build, withCode(body))

/** Checks in `nums` times. */
export const signOrder = (body: GoodsOrder & { amount: Amount; goodsid: number; nums: number }) =>
  placeOrder(APIPATH.daysign_build, withCode(body))

/** Pays the balance after a deposit. */
export const prepaidOrder = (body: PayChoice & { orderid: number }) =>
  placeOrder(APIPATH.idols_prepaid, body)

/** Submits the proofs for a task. */
export const doTaskJoin = (body: {
  yyaid: number
  remark: string
  nsize: number
  thumbs: string[]
  video: string[]
}) => write(APIPATH.idols_taskJoin, withCode(body), { fail: '失败,请稍后再试.' })

/** Loads the contact link of the station behind a project. */
export async function loadStationLink(refid: number): Promise<string | undefined> {
  const reply = await ask<{ weibo?: { link?: string } }>(APIPATH.idols_weibo, { refid })
  return succeeded(reply) ? reply.weibo?.link : undefined
}

/* Launchers. */

const store = async (path: string, form: object, fail: string) =>
  (await submit<{ id: number }>(path, form, { fail }))?.id

/** Submits a project for review, for the first time or again. Returns its id. */
export const applyArtist = (form: object, fail: string) => store(APIPATH.idols_apply, form, fail)

/** Changes a project that is online. */
export const editArtist = (form: object, fail: string) => store(APIPATH.idols_editinfo, form, fail)

export const deleteGoods = (body: { yyaid: number; id: number; edits?: number }) =>
  write(APIPATH.idols_delete, body)

/** Sets the balance due for each item with a deposit, by goods id. */
export const setPrepaid = (body: { id: number; goods: Record<number, string> }) =>
  write(APIPATH.idols_setprepaied, body)

/** Returns a single-use link to a page where the station enters its parcels. */
export const doLink = async (yyaid: number) =>
  (
    await submit<{ link: string }>(
      APIPATH.idols_dolink,
      { yyaid },
      { fail: '目前网络拥堵,请重试哟' },
    )
  )?.link

/** Sets whether supporters can change their delivery address (1) or not (0). */
export const isAddress = (yyaid: number, chaddress: 0 | 1) =>
  write(APIPATH.idols_isaddress, { yyaid, chaddress })

/**
 * Requests a withdrawal from a project. Returns the response, also a refusal. The code `TWO_AT_ONCE` means that an
 * earlier withdrawal is still pending.
 */
export const doDeposit = (body: {
  yyaid: number
  amount: number | string
  remark: string
  vcardid: number
  dptype: number
  feetype: number
  appver: number
}) => ask(APIPATH.idols_deposit, body, { handlesFailure: true, isWrite: true })

/** Cancels a withdrawal. Requires a solved captcha. */
export const resetDeposit = (body: { id: number; yyaid: number; vcode: string; ssid: string }) =>
  write(APIPATH.idols_resetdeposit, body, { fail: '提现申请出现异常,请稍后再试.' })

const REFUND_FAILED = '退款操作异常,请稍后再试.'

export const doRefund = (body: {
  yyaid: number
  orderids: number[]
  /**
   * Those orders that the page shows with a refund request. The service refuses if one of the requests has ended since.
   */
  requested: number[]
  smsid: number
  scode: string
}) => write(APIPATH.idols_refund, body, { fail: REFUND_FAILED })

export const doRejectRefund = (body: { yyaid: number; orderids: number[] }) =>
  write(APIPATH.idols_rejectrefund, body, { fail: REFUND_FAILED })
