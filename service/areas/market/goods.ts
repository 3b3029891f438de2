import type { Standing, MarketGoods, Waybill } from '@/areas/market/marketRecord'
import { AUCTION, BLOCKED, IN_REVIEW, PUBLISHED } from '@/areas/market/marketRecord'
import { isPaid, isStillPaid, KIND, REFUNDED } from '@/areas/order/orderRecord'
import { addMoney } from '@/libs/core/money'
import { refuse } from '../../core/area'
import { seconds } from '../../core/clock'
import { publicProfile, records } from '../../core/db'
import { endOrder, ordersOfKind, paidSum, type Order } from '../order/orders'
import { sampleGoods, sampleSales, sampleStakes } from './samples'

/** Second-hand goods. The state of a sale is derived from the orders for it. */

export const ON_SALE = 0
export const SOLD = 1

type Told =
  | 'id'
  | 'idstr'
  | 'userid'
  | 'optype'
  | 'categoryid'
  | 'title'
  | 'desc'
  | 'ads'
  | 'thumbs'
  | 'video'
  | 'amount'
  | 'oprice'
  | 'postfee'
  | 'isgysite'
  | 'location'
  | 'ischeck'
  | 'status'

export interface Goods extends Pick<MarketGoods, Told> {
  /** The reason why staff have blocked them. */
  remark: string
  /** The star in whose name the proceeds are donated. */
  starid: number
  /** `stime` sorts the list. `etime` is the end of a draw or auction, or 0. */
  stime: number
  etime: number
  /** Time when the seller last viewed them. */
  viewtime: number
  buyerid: number
  /** Time when a draw or auction determined the buyer. */
  won?: number
  /** The seller's decision about a draw below its minimum amount: 1 refund, 2 send anyway. */
  isreject: number
  /** The `etime` for which the seller has been notified, either to decide about a draw or that nobody took part. */
  notifiedFor?: number
  waybill: Waybill | null
  /** Time when the parcel was sent, or 0. */
  sent: number
  /** The buyer has received the goods, and the seller has been paid. */
  received: boolean
}

export const market = records(() => {
  const goods = sampleGoods()
  sampleSales(goods, ordersOfKind(KIND.MARKET))
  sampleStakes(goods)
  // Sellers have already been notified of sales that ended before the start of the service.
  for (const row of goods) if (row.etime <= seconds()) row.notifiedFor = row.etime
  return { goods }
})

export const findGoods = (id: number) => market.goods.find((row) => row.id === id)
export const goodsOf = (id: number) => findGoods(id) ?? refuse('该宝贝不存在')

/** Returns all payments for the goods, also refunded ones, the newest first. */
export const everPaidFor = ({ id }: Goods): Order[] =>
  ordersOfKind(KIND.MARKET).filter((order) => order.refid === id && isPaid(order))

/**
 * Whether the viewer may see the goods. Goods that are in review or blocked are visible only to their seller and to
 * users who have paid for them.
 */
export const isSeenBy = (goods: Goods, viewer?: number) =>
  ![IN_REVIEW, BLOCKED].includes(goods.ischeck) ||
  [goods, ...everPaidFor(goods)].some(({ userid }) => userid === viewer)

/** Returns the payments that weren't refunded, the oldest first. */
export const paymentsFor = (goods: Goods): Order[] =>
  everPaidFor(goods).filter(isStillPaid).reverse()

/** Returns the total of each bidder, the highest first. On a tie, the bidder who reached it earlier comes first. */
export function standingsOf(goods: Goods): Standing[] {
  const totals = new Map<number, { amount: number; since: number }>()
  paymentsFor(goods).forEach((payment, since) => {
    const before = totals.get(payment.userid)?.amount ?? 0
    totals.set(payment.userid, { amount: addMoney(before, paidSum([payment])), since })
  })
  return [...totals]
    .sort(([, one], [, other]) => other.amount - one.amount || one.since - other.since)
    .map(([userid, { amount }]) => ({ userid, avatar: publicProfile(userid).avatar, amount }))
}

/** Returns what the user's next bid must exceed, and what they have paid so far. */
export function bidTermsOf(goods: Goods, userid: number) {
  const standings = standingsOf(goods)
  const paiedAmount = standings.find((row) => row.userid === userid)?.amount ?? 0
  return { amount: addMoney(standings[0]?.amount ?? 0, -paiedAmount), paiedAmount }
}

export const isOver = ({ etime }: Goods) => etime > 0 && etime <= seconds()

/** Returns the number of bids in an auction. */
export const bidsOn = (goods: Goods): number =>
  goods.optype === AUCTION ? paymentsFor(goods).length : 0

/** Returns why this user can't buy the goods now. */
export function saleObstacle(goods: Goods, userid: number): string | undefined {
  if (goods.userid === userid) return '不能购买自己发布的宝贝'
  if (goods.status === SOLD) return '该宝贝已售出'
  if (goods.ischeck !== PUBLISHED) return '该宝贝未上架'
  return isOver(goods) ? '该宝贝已过期' : undefined
}

/** Refunds all payments after a sale has failed. */
export function payBack(goods: Goods, why?: string) {
  for (const payment of paymentsFor(goods)) endOrder(payment, REFUNDED, why)
}
