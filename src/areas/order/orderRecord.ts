import type { Wish } from '@/areas/campaign/wishRecord'
import type { ApiReply } from '@/libs/core'
import type { Parcel } from '@/components/parcels/parcel'
import { addMoney } from '@/libs/core/money'
import type { ServiceContact } from '@/state/configSrv'

/** The kinds of orders, as values of `optype`. */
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
  /** Pomelo orders have their own pages and appear in no order list. */
  POMELOS: 16,
  STATION: 20,
} as const

/** The page of an order, by kind. The last two pages list all orders of their kind. */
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

/** Returns the page that lists orders of this kind. Two kinds have their own lists. */
export const ordersPage = (optype: number): string =>
  optype === KIND.POMELOS || optype === KIND.STATION ? ORDER_PAGES[optype]! : '/pages/mine/order'

/** Topic (`ostype`) of the customer service contacts for orders of these kinds. */
export const SERVICE_TOPICS: Readonly<Record<number, number>> = {
  [KIND.CUSTOM]: 1,
  [KIND.RESOURCE]: 2,
}

/** A question about an order line, for its buyer. */
export interface Question {
  key: string
  /** The question, and an example of an answer. */
  remark: string
  placehold?: string
  /** Page with help for the answer. */
  link?: string
  /** The answer; empty until the buyer has given one. */
  val?: string
}

/** Details that the buyer adds to an order line, and what they have sent so far. */
export interface LineNeeds {
  remarks?: Question[]
  /** Describes the required material. It is a video if the text says so, otherwise a picture. */
  size?: string
  /** The uploaded material. With status 1 it can't be changed any more. */
  medias?: { status: number; media?: string[] } | null
  /** Postage that is still due for this line. */
  shipfee?: number
  /** The contact at customer service for this line. */
  kefu?: ServiceContact | null
}

export interface OrderLine {
  id?: number
  /** Id of the goods, the placement or the package. */
  itemid: number
  /** Product id of custom merchandise. */
  spuid?: number
  /** Text id that opens the page of a skill, a task or market goods. */
  idstr?: string
  name: string
  ads: string
  nums: number
  /** Total of the line, in yuan. */
  amount: number
  /** The buyer's note. */
  remark?: string
  /** Dates of a support placement, as text. */
  reserve?: string
  /** JSON text: `remark` for merchandise and market goods, `reserve` with the dates of a placement. */
  desc?: string
  attchs?: LineNeeds | null
  /** Balance per piece after a deposit; 0 for none. */
  bprice?: number
  /** Goods id in the mall. */
  yyaid?: number
}

/** A detail that the seller asks the buyer for. */
export interface RemarkField {
  name: string
  value: string
  /** 1 if the value is optional. */
  isempty: number
}

/** An order of any kind, as the service sends it. */
export interface OrderRecord {
  id: number
  /** The order number that users see. */
  ordersn: string
  /** One of `KIND`; `orderType` has its name. */
  optype: number
  /** A key of `OrderStatus`. */
  status: number
  title: string
  /** Price in yuan, paid or due. */
  amount: number
  /** Deduction by a discount card. */
  discount: number
  /** Due in addition to `amount`; see `orderSum`. */
  premoney?: number
  channel: string
  stime: number
  addtime: string
  paytime: string
  userid: number
  /** Id of the ordered item; for funding orders, of the project. */
  refid: number
  starid: number
  yyaid: number
  /** 1 if the order is archived. */
  issegs: number
  remark?: string
  /** JSON text: a list of `RemarkField`. */
  remarks?: string
  /** JSON text: the delivery address. */
  attchs?: string
  /** Postage, included in `amount`. */
  shipfee?: number
  /** 0 not shipped, 1 shipped, 2 received. */
  shipstatus?: number
  logistics?: Parcel[]
  /** Purchased texts, such as a code or a link. */
  virtualTxts?: string[]
  /** 1 while the buyer can request a refund. */
  isrefunds?: number
  /** 1 while the buyer can claim the guarantee of a funding order. */
  issecurity?: number
  /** State of the balance after a deposit: 0 none, 1 due, 2 paid, 3 not known yet or none. */
  isprepaid?: number
  prepaidAmount?: number
  /** Reason why the service closed or refunded the order. */
  ended?: string
  /** Id of the ticket about a refund. */
  eventid?: number
  /**
   * Market orders. `isoptype`: 0 fixed price, 1 draw, 2 auction. `isaward` is the result of a draw or an auction: 1
   * won, 2 lost.
   */
  isoptype?: number
  isaward?: number
  /** Orders of a wish: 0 in review, 1 granted, 2 refused. */
  ischeck?: number
  wish?: Wish
  /** Id of the first order of a wish. Only set on the second order, which pays the surcharge. */
  prepaidorderid?: number
  items: OrderLine[]
}

/**
 * Returns what the buyer pays for an order. The order page, the pay button, the payment panel and the payment provider
 * all use this sum. Returns NaN if the amount is unknown.
 */
export const orderSum = ({ amount, premoney }: Pick<OrderRecord, 'amount' | 'premoney'>): number =>
  amount == null ? NaN : addMoney(amount, premoney || 0)

/** Upper limit for one payment, in yuan. */
export const MOST_SUM = 10_000_000

/** Maximum length of a buyer's remark. The app checks it before it asks for a transfer. */
export const MOST_REMARK = 5000

/** Maximum length of the reason for a refund. */
export const MOST_REASON = 140

/** Value of `isprepaid` while the balance after a deposit is due. */
export const BALANCE_DUE = 1

/** Returns the total price of an order. Includes the balance after a deposit once it is paid. */
export const orderTotal = (order: OrderRecord): number =>
  addMoney(orderSum(order), (order.isprepaid !== BALANCE_DUE && order.prepaidAmount) || 0)

/* Values of `status`, as in `OrderStatus`. */

export const CLOSED = -1
export const UNPAID = 0
export const PAID = 1
export const REFUNDED = 2
export const REFUNDING = 3
/** The screenshot of a transfer or a refund request is being reviewed. */
export const IN_REVIEW = 4

type State = Pick<OrderRecord, 'status' | 'channel'>

/** Whether the money has arrived. A transfer in review doesn't count. */
export const isPaid = ({ status, channel }: State): boolean =>
  status > UNPAID && !(status === IN_REVIEW && channel === 'transfer')

/** Whether the money has arrived and wasn't returned. A pending refund request changes nothing. */
export const isStillPaid = (order: State): boolean => isPaid(order) && order.status !== REFUNDED

/** Returns why an order was closed or refunded, and whether the money was returned. Empty for all other orders. */
export function closingReason({ status, ended }: Pick<OrderRecord, 'status' | 'ended'>): string {
  const isBack = status === REFUNDED
  if (!isBack && status !== CLOSED) return ''
  return [ended ?? (isBack ? '' : '订单已关闭'), isBack ? '款项已原路退回' : '']
    .filter(Boolean)
    .join('，')
    .replace(/[.。]，/, '，')
}

/** Values of `isaward`: the buyer's result in a draw or an auction. */
export const WON = 1
export const LOST = 2

/** Whether the delivery address can still be changed. Buyers who lost a draw or an auction get no parcel. */
export const canChangeAddress = ({ status, shipstatus, isaward }: OrderRecord): boolean =>
  status === PAID && !shipstatus && isaward !== LOST

/** The payer's choices, which every order request contains. */
export interface PayChoice {
  paytype: number
  channel: string
  /** Id of the discount card; 0 for none. Missing if the payment accepts no cards. */
  vcardid?: number
  /** The price that the payer saw. The service refuses the order if the price has changed. */
  payable: number
}

/** Response to every order request. */
export interface OrderCharge extends ApiReply {
  /** Passed to the payment provider unchanged. */
  charge: string
  ordersn: string
}

/** Proves that a user has supported a project. Everybody with the link can see it. */
export interface Certificate extends Pick<
  OrderRecord,
  'id' | 'refid' | 'userid' | 'ordersn' | 'addtime' | 'paytime' | 'amount'
> {
  user: { nick: string; avatar: string }
  items: Pick<OrderLine, 'name' | 'ads'>[]
}
