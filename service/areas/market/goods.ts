import type { Standing, MarketGoods, Waybill } from '@/areas/market/marketRecord'
import { AUCTION, BLOCKED, IN_REVIEW, PUBLISHED } from '@/areas/market/marketRecord'
import { isPaid, KIND, PAID, REFUNDED, REFUNDING } from '@/areas/order/orderRecord'
import { addMoney } from '@/libs/core/money'
import { refuse } from '../../core/area'
import { seconds } from '../../core/clock'
import { publicProfile, records } from '../../core/db'
import { endOrder, ordersOfKind, paidSum, type Order } from '../order/orders'
import { sampleGoods, sampleSales, sampleStakes } from './samples'

/** Second-hand goods, and how their sale stands: that is worked out from the orders for them. */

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
  /** Why staff have blocked them. */
  remark: string
  /** The star in whose name the proceeds are given away. */
  starid: number
  /** When they came to the top of the list, and when a draw or an auction ends; 0 for never. */
  stime: number
  etime: number
  /** When the seller last looked at them. */
  viewtime: number
  buyerid: number
  /** When a draw or an auction has found them. */
  won?: number
  /** What the seller decided about a draw below its least sum: 1 no, 2 yes. */
  isreject: number
  /** The end of the sale about which the seller has had a notice: to decide about a draw, or that nobody took part. */
  told?: number
  waybill: Waybill | null
  /** When the parcel left; 0 before. */
  sent: number
  /** The buyer has the goods, and the seller the money. */
  received: boolean
}

export const market = records(() => {
  const goods = sampleGoods()
  sampleSales(goods, ordersOfKind(KIND.MARKET))
  sampleStakes(goods)
  // Sellers have had the notices about sales that ended before the start.
  for (const row of goods) if (row.etime <= seconds()) row.told = row.etime
  return { goods }
})

export const findGoods = (id: number) => market.goods.find((row) => row.id === id)
export const goodsOf = (id: number) => findGoods(id) ?? refuse('该宝贝不存在')

/** All that was ever paid for goods, the newest first. */
export const everPaidFor = ({ id }: Goods): Order[] =>
  ordersOfKind(KIND.MARKET).filter((order) => order.refid === id && isPaid(order))

/** What staff have not seen yet, or have refused, is open to its seller and to whoever has paid. */
export const isSeenBy = (goods: Goods, viewer?: number) =>
  ![IN_REVIEW, BLOCKED].includes(goods.ischeck) ||
  [goods, ...everPaidFor(goods)].some(({ userid }) => userid === viewer)

/** The payments that stand, in the order in which they came: those given back count no more. */
export const paymentsFor = (goods: Goods): Order[] =>
  everPaidFor(goods)
    .filter(({ status }) => status === PAID || status === REFUNDING)
    .reverse()

/** What each bidder has put in, the highest first; of two equal totals the one that was there first. */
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

/** What the user's next bid must exceed, and what they have paid so far. */
export function bidTermsOf(goods: Goods, userid: number) {
  const standings = standingsOf(goods)
  const paiedAmount = standings.find((row) => row.userid === userid)?.amount ?? 0
  return { amount: addMoney(standings[0]?.amount ?? 0, -paiedAmount), paiedAmount }
}

export const isOver = ({ etime }: Goods) => etime > 0 && etime <= seconds()

/** How many bids an auction has. */
export const bidsOn = (goods: Goods): number =>
  goods.optype === AUCTION ? paymentsFor(goods).length : 0

/** Why nobody can buy the goods now, or this user can't. */
export function saleObstacle(goods: Goods, userid: number): string | undefined {
  if (goods.userid === userid) return '不能购买自己发布的宝贝'
  if (goods.status === SOLD) return '该宝贝已售出'
  if (goods.ischeck !== PUBLISHED) return '该宝贝未上架'
  return isOver(goods) ? '该宝贝已过期' : undefined
}

/** Nothing comes of the sale: who has paid for it has the money back. */
export function payBack(goods: Goods, why?: string) {
  for (const payment of paymentsFor(goods)) endOrder(payment, REFUNDED, why)
}
