import { priceText } from '@/libs/core/money'
import {
  AUCTION,
  DRAW,
  FIXED_PRICE,
  PUBLISHED,
  reviewStates,
  type GoodsRow,
  type MarketGoods,
  type OwnGoods,
} from './marketRecord'

/** Rules for the state of goods, and for the actions that their seller has. */

const ON_SALE = 0
const SOLD = 1

/** Returns how much of its minimum amount a draw has collected, in whole percent up to 100. */
export const progressOf = ({ paystats, amount }: Pick<GoodsRow, 'paystats' | 'amount'>): number =>
  amount > 0 ? Math.min(Math.floor((paystats / amount) * 100), 100) : 100

/**
 * Returns the postage, or who pays it. Only a fixed price can include postage. The winner of a draw or an auction pays
 * the courier.
 */
export const postageText = ({
  optype,
  postfee,
}: Pick<MarketGoods, 'optype' | 'postfee'>): string =>
  postfee > 0 ? priceText(postfee) : optype === FIXED_PRICE ? '包邮' : '买家付'

type Sale = Pick<MarketGoods, 'status' | 'ischeck' | 'isexpire'>

/** Returns why goods can't be bought, or `undefined` if they can. */
export function saleState({ status, ischeck, isexpire }: Sale): string | undefined {
  if (status === SOLD) return '已售出'
  if (isexpire === 1) return '已过期'
  return ischeck === PUBLISHED ? undefined : '未上架'
}

/** Actions of the seller, in the order of their buttons. */
export type SellerAction =
  | 'refund'
  | 'again'
  | 'ship'
  | 'refresh'
  | 'edit'
  | 'takeDown'
  | 'wallet'
  | 'chat'
  | 'refuse'
  | 'agree'

/** States that the seller sees but can't act on. */
export type SellerNote = '退款中' | '已退款' | '已转入公益' | '已拒绝' | '退款'

const REFUND_ASKED = 1
const REFUNDING = 2
const REFUNDED = 3
const RECEIVED = 2
const REFUSED = 1

/**
 * Returns the actions and notes for goods in the seller's own list. In this list, `isexpire` is the number of days
 * left, rounded up, and negative after the end.
 */
export function sellerSide(goods: OwnGoods): { actions: SellerAction[]; notes: SellerNote[] } {
  const { optype, ischeck, status, refundstatus, shipstatus, isexpire, isreject } = goods
  const isListed = ischeck === PUBLISHED
  const isSold = status === SOLD && isListed
  const isKept = isSold && !refundstatus
  // `joinstats` counts the bids of an auction, `paystats` the money that a draw has collected. A refused draw may still
  // report the money that has been returned.
  const isPaid = optype === DRAW && isreject !== REFUSED && goods.paystats > 0
  const hasBuyers = goods.joinstats > 0 || isPaid
  const isUntouched = status === ON_SALE && !hasBuyers
  const isPaidOut = isKept && shipstatus === RECEIVED
  const isShort = optype === DRAW && goods.paystats < goods.amount && isexpire < 1
  const mayDecide = isShort && !isreject && hasBuyers

  const actions: Record<SellerAction, boolean> = {
    refund: isSold && refundstatus === REFUND_ASKED,
    again: isKept,
    // After the buyer has received the goods, the seller can still view a waybill, but not add one.
    ship: isKept && (!isPaidOut || !!goods.express),
    refresh: isListed && status === ON_SALE && isexpire > 1,
    edit: isUntouched,
    takeDown: isListed && isUntouched,
    wallet: isPaidOut && !goods.isgysite,
    chat: status === SOLD && goods.buyerid > 0,
    refuse: mayDecide,
    agree: mayDecide,
  }
  const notes: Record<SellerNote, boolean> = {
    退款中: isSold && refundstatus === REFUNDING,
    已退款: isSold && refundstatus === REFUNDED,
    已转入公益: isPaidOut && !!goods.isgysite,
    已拒绝: optype === DRAW && isreject === REFUSED,
    退款: optype === AUCTION && goods.isreflush === 1,
  }
  const holding = <Key extends string>(table: Record<Key, boolean>) =>
    (Object.keys(table) as Key[]).filter((key) => table[key])
  return { actions: holding(actions), notes: holding(notes) }
}

/** Returns the stamp for goods in the seller's own list. */
export function sellerStamp(goods: OwnGoods) {
  const { status, ischeck, refundstatus, optype, isexpire } = goods
  const stamp = (name: string, state: string) => ({
    picture: `/static/image/mine/${name}.png`,
    state,
  })
  // Some services send 0 for sales that are still running.
  const isOver = optype !== FIXED_PRICE && isexpire < 0
  if (status !== SOLD && ischeck === PUBLISHED && isOver) return stamp('past', '已过期')
  if (status !== SOLD || ischeck !== PUBLISHED) {
    return stamp(`ischeck${ischeck}`, reviewStates[ischeck]!)
  }
  if (!refundstatus) return stamp('selling', '已售出')
  return refundstatus === REFUNDED ? stamp('refund2', '已退款') : stamp('refund1', '退款中')
}
