import type { DiscountCard } from '@/libs/core'
import { parseAttachments } from '@/libs/core/texts'
import { withDefaults } from '@/libs/withDefaults'
import type { Address } from './userRecord'

/** Records of the coin plaza. */

/** 1: card with a fixed discount, 2: card with a percentage discount, 4: item that is shipped. */
export type ItemKind = 1 | 2 | 4
export const THING = 4

/** Usage areas of discount cards (`ustype`). */
export const USAGE = {
  EVERYWHERE: 0,
  /** Fees of withdrawals from a station's projects or from the user's wallet. */
  WITHDRAWALS: 1,
  RESOURCE: 2,
  CUSTOM: 3,
  SKILL: 4,
  STATION: 5,
  MARKET: 6,
  MALL: 7,
  CHARITY: 8,
} as const
export type Usage = (typeof USAGE)[keyof typeof USAGE]

/** Conditions for using a card. */
export interface CardTerms {
  /** One of `USAGE`. */
  ustype: number
  /** Minimum payment in yuan. 0 means none. */
  lamount: number
  /** Maximum discount in yuan. 0 means no limit. */
  mamount: number
}

/** Item that users can exchange for coins. */
export interface PlazaItem extends CardTerms {
  id: number
  /** Version of the record. The service uses it to detect concurrent edits. */
  edits?: number
  name: string
  icon: string
  ostype: ItemKind
  /** Validity of a card in days, from the exchange on. */
  expire: number
  cashcoins: number
  /** Total number of pieces, and the number already exchanged. */
  csize: number
  cnums: number
  /** Maximum number of pieces per day and per user. 0 means no limit. */
  climit: number
  ulimit: number
  /** The user's score for the item's star must be higher than this. 0 means no condition. */
  lscore: number
  /** 0 means none. */
  starid: number
  tagid: number
  /** HTML, from staff or from a fan station; see `storyOf`. */
  desc: string
  attchs?: { thumbs?: string[] }
  sharetext: string
  /** 1 if the offer has ended. */
  isexpire: number
}

export type Prize = Pick<PlazaItem, 'id' | 'name' | 'icon'>

/** Delivery address of an item, and its parcel. */
export interface Shipping {
  address?: Omit<Address, 'isdefault'>
  logistics?: { express: string; trackno: string; link?: string }
}

/** Card or item that a user owns. */
export interface OwnedCard extends DiscountCard, CardTerms {
  name: string
  icon: string
  ostype: ItemKind
  mamount: number
  /** End of validity, in seconds. */
  expire: number
  /** 0 for an unused card. */
  isuse: number
  /** Text below the name. */
  site: string
  attchs?: Shipping
}

export const AUCTION = 1
export const LOTTERY = 2

/** Coin auction, or lottery with cards to turn over. */
export interface PlazaAct {
  id: number
  ostype: number
  title: string
  ads: string
  /** HTML */
  desc: string
  /** Price of a draw, or starting price of an auction, in coins. */
  price: number
  start: number
  expire: number
  /** Number of draws or bids so far. */
  joins: number
  /** How often the auction was extended. */
  step: number
  /** Number of highest bidders who win. */
  nsize: number
  /** Minimum bid increment. */
  incre: number
  /** Whether losing bidders get coins back, and the percentage. */
  isrefunds: number
  refundRatio: number
  sharetext: string
}

export interface PlazaConfig {
  /** Price of one turn at the shake machine, in coins. */
  shakeCoins: number
  /** Names of the item kinds and of the usage areas, by code. */
  ostype: Record<number, string>
  ustype: Record<number, string>
}

export interface TagGroup {
  tagid: number
  tag: string
  list: PlazaItem[]
}

export interface Bidder {
  userid: number
  avatar: string
  /** Sum of the user's bids, in coins. */
  amount: number
}

export interface AuctionPrice {
  /** Minimum amount of a new bid. */
  coins: number
  /** Sum of the user's bids so far. */
  paiedCoins: number
}

export interface StationStats {
  /** Number of items on offer. */
  nsize: number
  /** Number of exchanged pieces, and of the users who have exchanged them. */
  vsize: number
  usize: number
  /** Number of pieces still to be shipped. */
  dsize: number
}

/** Item of a station that a fan has exchanged. The station ships it. */
export interface Exchange {
  id: number
  vcardid: number
  name: string
  icon: string
  ostype: ItemKind
  nums: number
  stime: number
  attchs: Shipping
}

/** Form data of a station's item. Numbers are sent as they were typed. */
export interface ItemForm {
  /** 0 for a new item. */
  id: number
  edits?: number
  name: string
  desc: string
  icon: string
  thumbs: string[]
  cashcoins: number | string
  lscore: number | string
  ulimit: number | string
  climit: number | string
  csize: number | string
  ostype: ItemKind
  tagid: number
  starid: number
}

/** Reads a single item: the service sends its attachments as JSON text. */
export const toItem = (item: Omit<PlazaItem, 'attchs'> & { attchs?: unknown }): PlazaItem => ({
  ...item,
  desc: item.desc ?? '',
  attchs: parseAttachments(item.attchs as string | undefined),
})

/** Reads an activity. Without a minimum increment, users bid single coins. */
export const toAct = (act: PlazaAct): PlazaAct => ({
  ...act,
  price: act.price ?? 0,
  joins: act.joins ?? 0,
  nsize: act.nsize || 1,
  incre: act.incre || 1,
})

/** Reads the terms of the next bid. Before the first one there may be none, but a bid costs at least one coin. */
export const toAuctionPrice = ({ coins, paiedCoins }: AuctionPrice): AuctionPrice => ({
  coins: coins || 1,
  paiedCoins: paiedCoins ?? 0,
})

/** Reads the configuration. A missing table of names is empty. */
export const toPlazaConfig = (config: PlazaConfig): PlazaConfig =>
  withDefaults(config, { shakeCoins: 0, ostype: {}, ustype: {} })
