import type { Wish } from '@/areas/campaign/wishRecord'
import type { ApiReply } from '@/libs/core'
import type { Parcel } from '@/components/parcels/parcel'
import { addMoney } from '@/libs/core/money'
import type { ServiceContact } from '@/state/configSrv'

/** The kinds of orders, as their `optype` tells them. */
export const KIND = {
  SERVICE: 1,
  TASK: 2,
  CUSTOM: 3,
  FUNDING: 5,
  MARKET: 6,
  RESOURCE: 7,
  CHARITY: 8,
  MALL: 12,
  WISH: 13,
  PETS: 14,
  COINS: 15,
  /** Pomelos have pages of their own, and stand in no list of orders. */
  POMELOS: 16,
  STATION: 20,
} as const

/** The page of an order, by its kind; the last two list all of their own. */
export const ORDER_PAGES: Readonly<Record<number, string>> = {
  [KIND.SERVICE]: '/pages/skill/order_detail',
  [KIND.TASK]: '/pages/skill/order_detail',
  [KIND.CUSTOM]: '/pages/market/order',
  [KIND.FUNDING]: '/pages/idols/order',
  [KIND.MARKET]: '/pages/market/order2',
  [KIND.RESOURCE]: '/pages/resource/order',
  [KIND.CHARITY]: '/pages/benefit/order',
  [KIND.MALL]: '/pages/mall/order',
  [KIND.WISH]: '/pages/activity/vow_order',
  [KIND.COINS]: '/pages/mine/order/kivbi',
  [KIND.PETS]: '/pages/mine/order/kivbi',
  [KIND.POMELOS]: '/pages/activity/welfare/orders',
  [KIND.STATION]: '/pages/mine/kmall',
}

/** Where an order stands among others: these two kinds have lists of their own. */
export const ordersPage = (optype: number): string =>
  optype === KIND.POMELOS || optype === KIND.STATION ? ORDER_PAGES[optype]! : '/pages/mine/order'

/** Who looks after the lines of these kinds, as the list of contacts is asked for them. */
export const STEWARDS: Readonly<Record<number, number>> = { [KIND.CUSTOM]: 1, [KIND.RESOURCE]: 2 }

/** A question about a line that its buyer answers. */
export interface Question {
  key: string
  /** What is asked for, and an example. */
  remark: string
  placehold: string
  /** A page that helps with the answer. */
  link?: string
  /** The answer; empty until there is one. */
  val: string
}

/** What the buyer of a line still has to tell and to send, and what came so far. */
export interface LineNeeds {
  remarks?: Question[]
  /** The material in words: a video when they say so, else a picture. */
  size?: string
  /** The material that was sent; with status 1 it can't be changed any more. */
  medias?: { status: number; media: string[] } | null
  /** What sending it still costs. */
  shipfee?: number
  /** Who looks after the line. */
  kefu?: ServiceContact | null
}

/** A line of an order. */
export interface OrderLine {
  id?: number
  /** Of the goods, the placement or the package. */
  itemid: number
  /** The product of custom merchandise. */
  spuid?: number
  /** The text by which pages of skills, tasks and market goods are opened. */
  idstr?: string
  name: string
  ads: string
  nums: number
  /** Total of the line, in yuan. */
  amount: number
  /** The buyer's note. */
  remark?: string
  /** Days of a support placement, as text. */
  reserve?: string
  /** JSON text: the `remark` on merchandise and market goods, the days of a placement as `reserve`. */
  desc?: string
  attchs?: LineNeeds | null
  /** What is still due for each piece of a deposit line; 0 for none. */
  bprice?: number
  /** Goods id of a line from the mall. */
  yyaid?: number
}

/** Something that the seller wants to know from the buyer. */
export interface RemarkField {
  name: string
  value: string
  /** 1 when it may stay empty. */
  isempty: number
}

/** An order as the service tells it, of whatever kind. */
export interface OrderRecord {
  id: number
  /** The number that people see. */
  ordersn: string
  /** One of `KIND`; `orderType` has its name. */
  optype: number
  /** By the table `OrderStatus`. */
  status: number
  title: string
  /** Paid or to pay, in yuan. */
  amount: number
  /** What a card took off. */
  discount: number
  /** Comes on top of `amount`; see `orderSum`. */
  premoney?: number
  channel: string
  stime: number
  addtime: string
  paytime: string
  userid: number
  /** What was ordered; for funding orders the project. */
  refid: number
  starid: number
  yyaid: number
  /** 1 when the order lies in the archive. */
  issegs: number
  remark?: string
  /** JSON text: a list of `RemarkField`. */
  remarks?: string
  /** JSON text: the delivery address. */
  attchs?: string
  /** Postage, which is part of the amount. */
  shipfee?: number
  /** 0 not sent yet, 1 on the way, 2 received. */
  shipstatus?: number
  logistics?: Parcel[]
  /** What was bought as a text: a code, a link. */
  virtualTxts?: string[]
  /** 1 while the buyer can ask for a refund. */
  isrefunds?: number
  /** 1 while the guarantee of a funding order can be claimed. */
  issecurity?: number
  /** The balance of its deposits: 0 none, 1 due, 2 paid, 3 not known yet or nothing. */
  isprepaid?: number
  prepaidAmount?: number
  /** Why the service has closed it, or given the money back. */
  ended?: string
  /** The ticket of a refund that somebody has to answer. */
  eventid?: number
  /** Market orders: 0 plain sale, 1 share draw, 2 auction, and how the last two ended: 1 won, 2 lost. */
  isoptype?: number
  isaward?: number
  /** Wish-box orders: 0 in review, 1 granted, 2 refused. */
  ischeck?: number
  wish?: Wish
  /** The first order of a wish, on the one that pays what it costs on top. */
  prepaidorderid?: number
  items: OrderLine[]
}

/**
 * What the buyer pays for an order: the one sum on the order, on the button that pays it, in the
 * payment panel and at the payment provider. Without an amount it is not known.
 */
export const orderSum = ({ amount, premoney }: Pick<OrderRecord, 'amount' | 'premoney'>): number =>
  amount == null ? NaN : addMoney(amount, premoney || 0)

/** Nobody pays as much at once. */
export const MOST_SUM = 10_000_000

/** The balance of a deposit, as `isprepaid` tells it. */
export const BALANCE_DUE = 1

/** What an order costs in all: a balance counts when it is paid. */
export const orderTotal = (order: OrderRecord): number =>
  addMoney(orderSum(order), (order.isprepaid !== BALANCE_DUE && order.prepaidAmount) || 0)

/* The states of an order, by the table `OrderStatus`. */

export const CLOSED = -1
export const UNPAID = 0
export const PAID = 1
export const REFUNDED = 2
export const REFUNDING = 3
/** Staff look at the screenshot of a transfer, or at the request for a refund. */
export const IN_REVIEW = 4

type State = Pick<OrderRecord, 'status' | 'channel'>

/** Whether the money has come. That of a transfer in review has not. */
export const isPaid = ({ status, channel }: State): boolean =>
  Number(status) > UNPAID && !(Number(status) === IN_REVIEW && channel === 'transfer')

/** Why nothing will come of an order, and where its money is; nothing for one that goes on. */
export function endOf({ status, ended }: Pick<OrderRecord, 'status' | 'ended'>): string {
  const isBack = Number(status) === REFUNDED
  if (!isBack && Number(status) !== CLOSED) return ''
  return [ended ?? (isBack ? '' : '订单已关闭'), isBack ? '款项已原路退回' : '']
    .filter(Boolean)
    .join('，')
    .replace(/[.。]，/, '，')
}

/** How a draw or an auction ended for a buyer, as `isaward` tells it. */
export const WON = 1
export const LOST = 2

/** Whether its parcel can still go elsewhere. Who lost a draw or an auction gets none. */
export const isMovable = ({ status, shipstatus, isaward }: OrderRecord): boolean =>
  status === PAID && !shipstatus && isaward !== LOST

/** What the payer has chosen, as every order builder takes it. */
export interface PayChoice {
  paytype: number
  channel: string
  /** The discount card, 0 for none; only where cards can be used. */
  vcardid?: number
  /** What the payer was shown. The service refuses an order that costs something else by now. */
  payable: number
}

/** What every order builder answers. */
export interface OrderCharge extends ApiReply {
  /** For the payment provider, which gets it as it is. */
  charge: string
  ordersn: string
}

/** Proves that somebody has supported a project; whoever has its link sees it. */
export interface Certificate extends Pick<
  OrderRecord,
  'id' | 'refid' | 'userid' | 'ordersn' | 'addtime' | 'paytime' | 'amount'
> {
  user: { nick: string; avatar: string }
  items: Pick<OrderLine, 'name' | 'ads'>[]
}
