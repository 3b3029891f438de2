import type { PayChoice } from '@/areas/order/orderRecord'
import { placeOrder } from '@/areas/order/orderService'
import { APIPATH } from '@/libs/config'
import { call, submit, write } from '@/libs/core'
import type { Address } from '@/state/userRecord'
import type { CharitySale, MarketGoods } from './marketRecord'
import type { Choice } from './merchandise'

/** Requests of sellers and buyers. Each one shows why it was refused. */

const options = { fail: '网络发生的波动，请稍后再试' }
const REFUND = { fail: '网络出现了波动,请重试' }

/** Goods in the form in which their seller submits them. */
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
  /** The star in whose name the proceeds are donated. */
  starid: number | ''
  star: string
  nsize: 1
}

/** Puts goods up for sale, or updates them. In the response, `ischeck` is 1 if they are listed at once. */
export const applyMarket = (offer: Offer) =>
  submit<{ ischeck: number; idstr?: string }>(APIPATH.market_apply, offer, options)

/** Posts a question about goods, or a reply. `lineid` is the thread, and `pid` the entry that is answered. */
export const doIask = (said: {
  source: 'app'
  goodsid: number
  lineid: number
  pid: number
  userid: number
  msg: string
  /** Only a new question has this empty list of replies. */
  items?: []
}) => submit<{ id: number }>(APIPATH.iask_reply, said, { fail: '网络出现了波动，请稍后再试！' })

/** Orders goods. Returns a refusal as well, because the payment shows it. */
export const doBuildOrder = (
  order: PayChoice & {
    ver: 1
    goodsid: number
    /** The title that the buyer saw. The service refuses the order if it has changed. */
    title: string
    address: Address
    remark: string
    /** Number of shares of a draw (`nsize`), or the amount of a bid. */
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

/** Puts another copy of sold goods up for sale. */
export const doCpgoods = (id: number) => write(APIPATH.market_cpgoods, { id }, options)

export const TAKE_DOWN = 1
export const RECEIVED = 2

/** Takes goods off the list (for the seller), or confirms that they have arrived (for the buyer). */
export const doStatus = (goodsid: number, status: typeof TAKE_DOWN | typeof RECEIVED) =>
  write(APIPATH.market_status, { goodsid, status }, options)

export const REFUSE = 1
export const AGREE = 2

/** Sends the seller's decision about a draw that stayed below its minimum amount. */
export const doSentSatus = (goodsid: number, status: typeof REFUSE | typeof AGREE) =>
  write(APIPATH.market_sentSatus, { goodsid, status }, options)

export const doLogistics = (parcel: { goodsid: number; express: string; trackno: string }) =>
  write(APIPATH.market_logistics, parcel, options)

/** Requests a refund for the buyer. The seller has to respond to it. */
export const doRefunds = (request: {
  goodsid: number
  title: string
  data: string
  thumbs: string[]
}) => write(APIPATH.market_refunds, request, { fail: '网络出现波动，请稍后再试' })

export const doCancelRefunds = (orderid: number) =>
  write(APIPATH.market_cancelRefunds, { orderid }, REFUND)

/** Refunds a share of a draw or a losing bid immediately. */
export const doRefundsDirect = (orderid: number) =>
  write(APIPATH.market_refundsDirect, { orderid }, REFUND)

/** Accepts a refund request on behalf of the seller. */
export const doDrawback = (goodsid: number) => write(APIPATH.market_drawback, { goodsid }, options)

export const loadCharitySale = (sale: { starid: number; projectid: number }) =>
  call<CharitySale>(APIPATH.gymarket_nsize, sale, { fail: '网络发送异常,请重试.' })
