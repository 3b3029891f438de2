import type { Address } from '@/state/userRecord'

/** The records of the second-hand market. */

/** How goods are sold. */
export const FIXED_PRICE = 0
/** Everybody takes shares of one yuan; when the time is over, one share is drawn. */
export const DRAW = 1
/** When the time is over, the highest total of somebody's bids has the goods. */
export const AUCTION = 2

export type SaleMode = typeof FIXED_PRICE | typeof DRAW | typeof AUCTION

/** The names of the modes. */
export const saleModes: readonly string[] = ['普通', '随缘送', '竞拍']

/** Goods as every list shows them. */
export interface GoodsRow {
  id: number
  /** The id by which pages are opened. */
  idstr: string
  title: string
  ads: string
  optype: SaleMode
  /** Yuan: the price, the least sum of a draw, or the start price of an auction. */
  amount: number
  /** What a draw has collected so far. */
  paystats: number
  /** Number of bids in an auction. */
  joinstats: number
  /** 1 when they are sold. */
  status: number
  /** 1 when the time for their sale is over. */
  isexpire: number
  /** 1 when the proceeds go to charity. */
  isgysite: number
  /** Bidders of an auction, the highest first. Missing where there are none. */
  jusers?: { avatar: string }[] | null
}

/** Where goods are; without `isopen` it is nobody's business. */
export interface GoodsPlace {
  isopen: number
  address: string
  point: { longitude: number; latitude: number } | ''
}

export interface MarketGoods extends Omit<GoodsRow, 'jusers'> {
  userid: number
  /** As the seller typed it. */
  desc: string
  thumbs: string[]
  video: string
  /** What the goods cost once, and their postage, in yuan. */
  oprice: number
  postfee: number
  /** How many bidders win. */
  nsize: number
  /** By the table of `reviewStates`. */
  ischeck: number
  /** When a draw or an auction ends, in milliseconds. */
  end: number
  categoryid: number
  location: GoodsPlace | null
  buyer?: { nick: string; avatar: string } | null
  /** When the seller was last there, in seconds. */
  iviewtime: number
  /** Stands for the seller among the questions. */
  anoyous: string
  sharelink: string
  sharetext: string
}

/** Goods as the service sends them. */
export interface SentGoods extends Omit<MarketGoods, 'location' | 'end'> {
  /** JSON text; empty for none. */
  location: string
  /** Seconds for which they are still for sale, from when the record came. */
  lsttime: number
}

/** Review states of goods. */
export const IN_REVIEW = 0
export const PUBLISHED = 1
export const BLOCKED = 2
export const WITHDRAWN = 3

/** Their names. */
export const reviewStates: readonly string[] = ['待审核', '出售中', '已屏蔽', '已下架']

export interface MarketConfig {
  /** Names of the categories by their id; 0 stands for all. */
  category: string[]
  /** The charity to which proceeds can go. */
  gysiteid: number
  gysitename: string
  /** Days for which a draw or an auction runs. */
  marketexp: number
}

interface Speaker {
  userid?: number
  nick: string
  avatar: string
}

/** An answer in the thread of a question. */
export interface Reply {
  id: number
  ruserid: number
  ruser: Speaker
  /** Who is answered. */
  userid: number
  user: { nick: string }
  msg: string
  stime: number
}

/** A question about goods, with what was said to it. */
export interface Question extends Omit<Reply, 'userid' | 'user'> {
  items: Reply[]
}

/** What somebody has put into an auction, all bids together. */
export interface Standing {
  userid: number
  avatar: string
  amount: number
}

/** The parcel in which goods were sent: the courier's name and code, and the waybill. */
export interface Waybill {
  express: string
  expressco: string
  trackno: string
}

/** Goods as their seller sees them. */
export interface OwnGoods extends Omit<GoodsRow, 'jusers'> {
  ischeck: number
  /** Why they were blocked. */
  remark: string
  buyerid: number
  /** 0 none, 1 the seller has to answer, 2 under way, 3 the buyer has the money back. */
  refundstatus: number
  /** The ticket of the refund. */
  eventid: number
  /** 2 when the buyer has the goods and the seller the money. */
  shipstatus: number
  /** A draw below its least sum: 0 not decided, 1 refused, 2 sent all the same. */
  isreject: number
  /** 1 when bidders who lost have their money back. */
  isreflush: number
  express: Waybill | null
  address: Pick<Address, 'name' | 'tel' | 'citykey' | 'city' | 'address'> | null
  /** What the buyer wants the seller to know. */
  buyerremark?: string
}

/** The sale of old things in the name of a star. */
export interface CharitySale {
  /** How many things there are. */
  nsize: number
  /** The name of the one whose sale it is. */
  star?: string
  /** The banners of the stars by their id, and what is said to others about the sale of one that has a banner. */
  stars?: { [starid: number]: string | undefined; shareText?: string }
}

/** A seller, and what charity got for their things. */
export interface SaleContributor {
  user: { userid?: number; nick: string; avatar?: string }
  ttlAmount: number
}
