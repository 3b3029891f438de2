import type { Address } from '@/state/userRecord'

/** Records of the second-hand market. */

/** Sale modes. */
export const FIXED_PRICE = 0
/** Users buy shares of one yuan. At the end, the service draws the winning share. */
export const DRAW = 1
/** At the end, the user with the highest total of bids wins. */
export const AUCTION = 2

export type SaleMode = typeof FIXED_PRICE | typeof DRAW | typeof AUCTION

/** Names of the sale modes, by mode. */
export const saleModes: readonly string[] = ['普通', '随缘送', '竞拍']

/** Goods as a row of a list. */
export interface GoodsRow {
  id: number
  /** Id in the address of the goods' page. */
  idstr: string
  title: string
  ads: string
  optype: SaleMode
  /** In yuan: the price, the minimum amount of a draw, or the starting price of an auction. */
  amount: number
  /** Yuan that a draw has collected so far. */
  paystats: number
  /** Number of bids in an auction. */
  joinstats: number
  /** 1 when the goods are sold. */
  status: number
  /** 1 when the sale has expired. */
  isexpire: number
  /** 1 when the proceeds go to charity. */
  isgysite: number
  /** Bidders of an auction, the highest bid first. Missing without bids. */
  jusers?: { avatar: string }[] | null
}

/** Location of the goods. Only shown to others if `isopen` is 1. */
export interface GoodsPlace {
  isopen: number
  address: string
  point: { longitude: number; latitude: number } | ''
}

export interface MarketGoods extends Omit<GoodsRow, 'jusers'> {
  userid: number
  /** Description as the seller typed it. */
  desc: string
  thumbs: string[]
  video: string
  /** Original price (`oprice`) and postage (`postfee`), in yuan. */
  oprice: number
  postfee: number
  /** Number of winning bidders. */
  nsize: number
  /** Review state, see `reviewStates`. */
  ischeck: number
  /** End of a draw or an auction, in milliseconds. */
  end: number
  categoryid: number
  location: GoodsPlace | null
  buyer?: { nick: string; avatar: string } | null
  /** The seller's last visit, in seconds. */
  iviewtime: number
  /** Avatar that replaces the seller's own one in the questions. */
  anoyous: string
  sharelink: string
  sharetext: string
}

/** Goods in the format of the service. */
export interface SentGoods extends Omit<MarketGoods, 'location' | 'end'> {
  /** HTML */
  desc: string
  /** JSON text; empty without a location. */
  location: string
  /** Seconds until the sale ends, counted from the response. */
  lsttime: number
}

/** Review states of goods. */
export const IN_REVIEW = 0
export const PUBLISHED = 1
export const BLOCKED = 2
export const WITHDRAWN = 3

/** Names of the review states. */
export const reviewStates: readonly string[] = ['待审核', '出售中', '已屏蔽', '已下架']

export interface MarketConfig {
  /** Names of the categories by id. Id 0 means "all". */
  category: string[]
  /** The charity that can receive proceeds. */
  gysiteid?: number
  gysitename?: string
  /** Duration of a draw or an auction in days. */
  marketexp?: number
}

interface Speaker {
  userid?: number
  nick: string
  avatar: string
}

/** A reply in the thread of a question. */
export interface Reply {
  id: number
  ruserid: number
  ruser: Speaker
  /** Id of the user who is answered. */
  userid: number
  user: { nick: string }
  msg: string
  stime: number
}

/** A question about goods, with its replies. */
export interface Question extends Omit<Reply, 'userid' | 'user'> {
  items: Reply[]
}

/** The total of a user's bids in an auction. */
export interface Standing {
  userid: number
  avatar: string
  amount: number
}

/** A shipped parcel: name and code of the courier, and the tracking number. */
export interface Waybill {
  express: string
  expressco: string
  trackno: string
}

/** Goods in the seller's own list. */
export interface OwnGoods extends Omit<GoodsRow, 'jusers'> {
  ischeck: number
  /** Why staff blocked the goods. */
  remark: string
  buyerid: number
  /** 0 no refund, 1 the seller has to respond, 2 in progress, 3 refunded. */
  refundstatus: number
  /** Id of the refund's ticket. */
  eventid: number
  /** 2 when the buyer has received the goods and the seller has been paid. */
  shipstatus: number
  /** The seller's decision about a draw below its minimum amount: 0 pending, 1 refused, 2 sold anyway. */
  isreject: number
  /** 1 when the losing bidders have been refunded. */
  isreflush: number
  express: Waybill | null
  address: Pick<Address, 'name' | 'tel' | 'citykey' | 'city' | 'address'> | null
  /** The buyer's message to the seller. */
  buyerremark?: string
}

/** A charity sale of second-hand goods in the name of a star. */
export interface CharitySale {
  /** Number of goods in the sale. */
  nsize: number
  /** Name of the star. */
  star?: string
  /** Banners by star id, and the text for sharing the sale of a star with a banner. */
  stars?: { [starid: number]: string | undefined; shareText?: string }
}

/** A seller in a charity sale, with the amount that their goods raised. */
export interface SaleContributor {
  user: { userid?: number; nick: string; avatar?: string }
  ttlAmount: number
}
