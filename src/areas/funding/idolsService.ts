import type { PayChoice } from '@/areas/order/orderRecord'
import { placeOrder } from '@/areas/order/orderService'
import { APIPATH } from '@/libs/config'
import { ask, submit, succeeded, write, type Amount } from '@/libs/core'
import type { Address } from '@/state/userRecord'
import { withCode } from './openingCode'
import type { ProjectRemark } from './projectRecord'

/** Calls about funding projects that leave nothing in the state. */

/* Supporters. */

/** How many pieces of each goods of a project the user has bought, by the id of the goods. */
export async function buyStats(yyaid: number): Promise<Record<number, number>> {
  const reply = await ask<{ stats: Record<number, number> }>(
    APIPATH.idols_stats,
    withCode({ yyaid }),
  )
  return reply?.stats ?? {}
}

/** What a supporter chose, as it goes from the project's page to its checkout and into the order. */
export interface BasketEntry {
  /** Of the goods. */
  id: number
  nums: number
  name: string
  icon: string
  price: number
  remark: string
}

/** What every checkout of a project sends. */
export interface ProjectOrder extends PayChoice {
  yyaid: number
  /** Empty when nothing is shipped, null where nobody asks. */
  address: Address | [] | null
  remarks: (ProjectRemark & { value: string })[]
}

interface GoodsOrder extends ProjectOrder {
  /** The service refuses what has another name by now. */
  items: BasketEntry[]
  /** 2 with the guarantee, else 0. */
  security: 0 | 2
}

export const buildOrder = (body: GoodsOrder) => placeOrder(APIPATH.idols_build, withCode(body))

/** Bids so many steps. */
export const auctionOrder = (
  body: ProjectOrder &
    Pick<GoodsOrder, 'items'> & { amount: Amount; goodsid: number; nums: number },
) => placeOrder(APIPATH.auction_build, withCode(body))

/** Checks in so many times. */
export const signOrder = (body: GoodsOrder & { amount: Amount; goodsid: number; nums: number }) =>
  placeOrder(APIPATH.daysign_build, withCode(body))

/** Pays what is still due for deposit goods. */
export const prepaidOrder = (body: PayChoice & { orderid: number }) =>
  placeOrder(APIPATH.idols_prepaid, body)

/** Sends the proofs of a task. */
export const doTaskJoin = (body: {
  yyaid: number
  remark: string
  nsize: number
  thumbs: string[]
  video: string[]
}) => write(APIPATH.idols_taskJoin, withCode(body), { fail: '失败,请稍后再试.' })

/** Where the station behind a project can be reached. */
export async function loadStationLink(refid: number): Promise<string | undefined> {
  const reply = await ask<{ weibo?: { link?: string } }>(APIPATH.idols_weibo, { refid })
  return succeeded(reply) ? reply.weibo?.link : undefined
}

/* Launchers. */

const store = async (path: string, form: object, fail: string) =>
  (await submit<{ id: number }>(path, form, { fail }))?.id

/** Hands a project in for review, for the first time or again. Gives its id. */
export const applyArtist = (form: object, fail: string) => store(APIPATH.idols_apply, form, fail)

/** Changes a project that is online. */
export const editArtist = (form: object, fail: string) => store(APIPATH.idols_editinfo, form, fail)

export const deleteGoods = (body: { yyaid: number; id: number; edits?: number }) =>
  write(APIPATH.idols_delete, body)

/** Sets the balance that is due for each deposit goods, by its id. */
export const setPrepaid = (body: { id: number; goods: Record<number, string> }) =>
  write(APIPATH.idols_setprepaied, body)

/** A link that opens once, to a page where the parcels are entered. */
export const doLink = async (yyaid: number) =>
  (
    await submit<{ link: string }>(
      APIPATH.idols_dolink,
      { yyaid },
      { fail: '目前网络拥堵,请重试哟' },
    )
  )?.link

/** Lets supporters change their delivery address (1), or not (0). */
export const isAddress = (yyaid: number, chaddress: 0 | 1) =>
  write(APIPATH.idols_isaddress, { yyaid, chaddress })

/**
 * Asks for money of a project. Gives whatever was answered: with the code `TWO_AT_ONCE` an earlier
 * withdrawal is still open.
 */
export const doDeposit = (body: {
  yyaid: number
  amount: number | string
  remark: string
  vcardid: number
  dptype: number
  feetype: number
  appver: number
}) => ask(APIPATH.idols_deposit, body, { isWrite: true })

/** Takes a withdrawal back, with a captcha that was passed. */
export const resetDeposit = (body: { id: number; yyaid: number; vcode: string; ssid: string }) =>
  write(APIPATH.idols_resetdeposit, body, { fail: '提现申请出现异常,请稍后再试.' })

const REFUND_FAILED = '退款操作异常,请稍后再试.'

export const doRefund = (body: {
  yyaid: number
  orderids: number[]
  /** Those of them that the page shows as requested. The service refuses when a request has ended since. */
  requested: number[]
  smsid: number
  scode: string
}) => write(APIPATH.idols_refund, body, { fail: REFUND_FAILED })

export const doRejectRefund = (body: { yyaid: number; orderids: number[] }) =>
  write(APIPATH.idols_rejectrefund, body, { fail: REFUND_FAILED })
