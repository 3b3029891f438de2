import type { DiscountCard } from '@/libs/core'
import { parseAttachments } from '@/libs/core/texts'
import type { Address } from './userRecord'

/** The records of the coin plaza. */

/** 1 a card with a fixed amount off, 2 one with a percentage off, 4 a thing that is sent. */
export type ItemKind = 1 | 2 | 4
export const THING = 4

/** The areas in which discount cards are used, as `ustype` tells them. */
export const USAGE = {
  EVERYWHERE: 0,
  /** For the fees: of what a station has raised, or from one's own wallet. */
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

/** What a card says of where it can be used. */
export interface CardTerms {
  /** By `USAGE`. */
  ustype: number
  /** The least payment, in yuan, on which it can be used; 0 for any. */
  lamount: number
  /** The most that it takes off, in yuan; 0 sets no limit. */
  mamount: number
}

/** An item that is offered for coins. */
export interface PlazaItem extends CardTerms {
  id: number
  /** The mark of its last change. */
  edits?: number
  name: string
  icon: string
  ostype: ItemKind
  /** Days for which a card is good once somebody has it. */
  expire: number
  cashcoins: number
  /** Pieces offered in all, and those exchanged. */
  csize: number
  cnums: number
  /** Pieces a day and pieces an account may exchange; 0 sets no limit. */
  climit: number
  ulimit: number
  /** The love score for the item's star must be above it; 0 asks for none. */
  lscore: number
  /** 0 for none. */
  starid: number
  tagid: number
  /** HTML. */
  desc: string
  attchs?: { thumbs?: string[] }
  sharetext: string
  /** 1 when the offer has ended. */
  isexpire: number
}

export type Prize = Pick<PlazaItem, 'id' | 'name' | 'icon'>

/** Where a thing is sent to, and its parcel. */
export interface Shipping {
  address?: Omit<Address, 'isdefault'>
  logistics?: { express: string; trackno: string; link?: string }
}

/** A card or a thing that a user holds. */
export interface OwnedCard extends DiscountCard, CardTerms {
  name: string
  icon: string
  ostype: ItemKind
  mamount: number
  /** End of validity, in seconds. */
  expire: number
  /** 0 when it has not been used. */
  isuse: number
  /** A line under the name. */
  site: string
  attchs?: Shipping
}

export const AUCTION = 1
export const LOTTERY = 2

/** An activity: an auction for coins, or a lottery of cards to turn over. */
export interface PlazaAct {
  id: number
  ostype: number
  title: string
  ads: string
  /** HTML. */
  desc: string
  /** Coins a draw; of an auction the coins at which it starts. */
  price: number
  start: number
  expire: number
  /** Draws or bids so far. */
  joins: number
  /** Times that an auction was prolonged. */
  step: number
  /** How many of the highest bidders win. */
  nsize: number
  /** Least step of a raised bid. */
  incre: number
  /** Whether those who lose get coins back, and what percentage. */
  isrefunds: number
  refundRatio: number
  sharetext: string
}

export interface PlazaConfig {
  /** Coins that a shake costs. */
  shakeCoins: number
  /** Names of the kinds of items and of the usage areas, by their code. */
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
  /** All their bids together, in coins. */
  amount: number
}

export interface AuctionPrice {
  /** The least that a new bid may be. */
  coins: number
  /** What the user has bid so far. */
  paiedCoins: number
}

export interface StationStats {
  /** Items on offer. */
  nsize: number
  /** Pieces exchanged, and by how many users. */
  vsize: number
  usize: number
  /** Pieces that wait to be sent. */
  dsize: number
}

/** A station's item that a fan exchanged, to be sent to them. */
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

/** A station's item as its form sends it; numbers go as they were typed. */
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

/** An item that comes on its own has its attachments as a text. */
export const toItem = (item: Omit<PlazaItem, 'attchs'> & { attchs?: unknown }): PlazaItem => ({
  ...item,
  attchs: parseAttachments(item.attchs as string | undefined),
})
