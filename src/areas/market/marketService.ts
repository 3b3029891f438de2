import type { PayChoice } from '@/areas/order/orderRecord'
import { placeOrder } from '@/areas/order/orderService'
import { APIPATH } from '@/libs/config'
import { call, submit, write } from '@/libs/core'
import type { Address } from '@/state/userRecord'
import type { CharitySale, MarketGoods } from './marketRecord'
import type { Choice } from './merchandise'

/** What sellers and buyers of the market do. Each call shows why it was refused. */

const options = { fail: '网络发生的波动，请稍后再试' }
const REFUND = { fail: '网络出现了波动,请重试' }

/** Goods as their seller offers them. */
export interface Offer extends Pick<
  MarketGoods,
  | 'id'
  | 'idstr'
  | 'optype'
  | 'categoryid'
  | 'title'
  | 'desc'
  | 'ads'
  | 'thumbs'
  | 'video'
  | 'postfee'
  | 'isgysite'
  | 'location'
> {
  amount: number
  oprice: number
  /** The star in whose name the proceeds are given away. */
  starid: number | ''
  star: string
  nsize: 1
}

/** Puts goods up for sale, or changes them. `ischeck` is 1 when they are on the list at once. */
export const applyMarket = (offer: Offer) =>
  submit<{ ischeck: number; idstr?: string }>(APIPATH.market_apply, offer, options)

/** Asks about goods, or answers: `lineid` is the thread and `pid` what is answered in it. */
export const doIask = (said: {
  source: 'app'
  goodsid: number
  lineid: number
  pid: number
  userid: number
  msg: string
}) => submit<{ id: number }>(APIPATH.iask_reply, said, { fail: '网络出现了波动，请稍后再试！' })

/** Orders goods. Gives whatever the service answered; the payment shows a refusal. */
export const doBuildOrder = (
  order: PayChoice & {
    ver: 1
    goodsid: number
    /** As it was shown: the service refuses what has another one by now. */
    title: string
    address: Address
    remark: string
    /** Shares of a draw, or the sum of a bid. */
    nsize?: number
    amount?: string
  },
) => placeOrder(APIPATH.market_build, order)

/** Orders custom merchandise. */
export const customOrder = (
  order: PayChoice & {
    items: { id: number; nums: number; remark: string; attrs: Choice }[]
    address: Address
    remark: string
  },
) => placeOrder(APIPATH.custom_build, order)

/** Puts the same goods up for sale once more. */
export const doCpgoods = (id: number) => write(APIPATH.market_cpgoods, { id }, options)

export const TAKE_DOWN = 1
export const RECEIVED = 2

/** The seller takes goods off the list, or the buyer has received them. */
export const doStatus = (goodsid: number, status: typeof TAKE_DOWN | typeof RECEIVED) =>
  write(APIPATH.market_status, { goodsid, status }, options)

export const REFUSE = 1
export const AGREE = 2

/** The seller decides about a draw that stayed below its least sum. */
export const doSentSatus = (goodsid: number, status: typeof REFUSE | typeof AGREE) =>
  write(APIPATH.market_sentSatus, { goodsid, status }, options)

export const doLogistics = (parcel: { goodsid: number; express: string; trackno: string }) =>
  write(APIPATH.market_logistics, parcel, options)

/** The buyer asks for the money back; the seller has to answer. */
export const doRefunds = (request: {
  goodsid: number
  title: string
  data: string
  thumbs: string[]
}) => write(APIPATH.market_refunds, request, { fail: '网络出现波动，请稍后再试' })

export const doCancelRefunds = (orderid: number) =>
  write(APIPATH.market_cancelRefunds, { orderid }, REFUND)

/** Gives a share or a lost bid back at once. */
export const doRefundsDirect = (orderid: number) =>
  write(APIPATH.market_refundsDirect, { orderid }, REFUND)

/** The seller agrees to a refund. */
export const doDrawback = (goodsid: number) => write(APIPATH.market_drawback, { goodsid }, options)

export const loadCharitySale = (sale: { starid: number; projectid: number }) =>
  call<CharitySale>(APIPATH.gymarket_nsize, sale, { fail: '网络发送异常,请重试.' })
