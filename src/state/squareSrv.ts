import { APIPATH } from '@/libs/config'
import { MOST_ROWS } from '@/libs/constants'
import { ask, call, loadQuietly, showRefusal, submit, succeeded, write } from '@/libs/core'
import { now } from '@/platform/clock'
import { defineModule, type PagingArgs } from './defineModule'
import { Rows } from './loads'
import {
  toAct,
  toAuctionPrice,
  toItem,
  toPlazaConfig,
  type AuctionPrice,
  type Bidder,
  type Exchange,
  type ItemForm,
  type OwnedCard,
  type PlazaAct,
  type PlazaConfig,
  type PlazaItem,
  type Prize,
  type StationStats,
  type TagGroup,
} from './squareRecord'
import type { Address } from './userRecord'

const fail = '网络出现了波动,请重试'

export interface ItemFilter extends PagingArgs {
  query?: string
  ostype?: number
  mincoins?: number | string
  maxcoins?: number | string
  tagid?: number
  starid?: number
  ustype?: number | string
  /** Requests the welfare pool of a star, which is stored separately. */
  station?: boolean
}

interface CardFilter extends PagingArgs {
  /** 0 for unused cards, -1 for all. */
  isuse: number
  ustype?: number | string
}

interface ById {
  id: number
}

/** Returns whether a list was loaded. An empty list counts as loaded. */
const hasLoaded = async (rows: Promise<number | false>) => (await rows) !== false

/** Reads a record, unless the service has sent an empty one because it doesn't exist. */
const ifAny =
  <Item extends ById>(read: (item: Item) => Item) =>
  (item: Item) =>
    item.id ? read(item) : undefined

/**
 * Returns the prize of a game. If the user has won nothing, some services send an empty record, or one with the id 0.
 * Others send a prize without its id.
 */
const prizeOf = ({ goods }: { goods?: Prize }) => ({
  goods: (goods?.id ?? goods?.name) ? goods : undefined,
})

/** Number of items that the welfare pool shows. */
const POOL = 6

/** Keys that the response for the plaza's home page may replace. */
const HOME = ['config', 'nsize', 'shakes', 'acts', 'cachs'] as const

const firstState = () => ({
  config: null as PlazaConfig | null,
  /** Total on the plaza's home page, or number of items for a star: whichever was loaded last. */
  nsize: 0,
  /** Prizes of the shake machine. */
  shakes: [] as PlazaItem[],
  acts: [] as PlazaAct[],
  /** Items of the plaza's home page by tag. */
  cachs: [] as TagGroup[],
  /** Items of the current list. */
  cashs: [] as PlazaItem[],
  /** First items of a star's welfare pool. */
  cashs6: [] as PlazaItem[],
  cashDetail: null as PlazaItem | null,
  actsDetail: null as PlazaAct | null,
  joinUser: [] as unknown[],
  /** Bidders of the open auction, the highest first. */
  auctionUser: [] as Bidder[],
  auctionPrice: null as AuctionPrice | null,
  /** Cards and items that the user owns. */
  vcards: [] as OwnedCard[],
  /** Discount card for the next payment. The page that takes the payment resets it. */
  setCard: null as OwnedCard | null,
  /** Items of the user's station, their statistics, and the exchanges to be shipped. */
  stationVcard: [] as PlazaItem[],
  stationStats: null as StationStats | null,
  stationSnitem: [] as Exchange[],
  /** The item that the station's administrator has opened. */
  stationVcardDetail: null as PlazaItem | null,
})

type Home = Pick<ReturnType<typeof firstState>, (typeof HOME)[number]>

async function findHome(): Promise<Partial<Home> | undefined> {
  const home = await call<Partial<Home>>(APIPATH.square_index_main, {}, { fail })
  const { config, acts } = home ?? {}
  return home && { ...home, config: config && toPlazaConfig(config), acts: acts?.map(toAct) }
}

/** The coin plaza: its items, its games and the user's cards. */
export const useSquareSrv = defineModule(
  'squareSrv',
  firstState,
  {
    /** Loads the plaza's home page and its configuration. */
    async loadIndex(): Promise<boolean> {
      const home = await findHome()
      if (!home) return false
      const sent = HOME.filter((key) => home[key] != null)
      this.initSet(Object.fromEntries(sent.map((key) => [key, home[key]])))
      return true
    },

    /** Loads only the configuration if it is missing, for pages that need the names of kinds and usage areas. */
    async needConfig(): Promise<boolean> {
      if (!this.config) {
        const home = await findHome()
        this.config = home?.config ?? null
      }
      return !!this.config
    },

    /** Loads the items on offer, or with `station` the welfare pool of a star. */
    async loadCashs(args: ItemFilter): Promise<boolean> {
      const key = args.station ? 'cashs6' : 'cashs'
      const options = { from: 'cashs', fail }
      const count = await this.loadRows(key, APIPATH.square_index_listCash, args, options)
      if (args.station) this.cashs6 = this.cashs6.slice(0, POOL)
      return count !== false
    },

    loadCashDetail(args: ById) {
      const options = { from: 'datas', shape: ifAny(toItem), fail }
      return this.loadRecord('cashDetail', APIPATH.square_index_cashDetail, args, options)
    },

    /** Exchanges coins for an item. The service refuses if name or price differ from what the user has seen. */
    doCashGame(args: ById & { name: string; payable: number }) {
      return write(APIPATH.square_index_doCash, args, { fail })
    },

    /** Uses the shake machine once. `goods` is missing if the user has won nothing. */
    async doShakeGame(): Promise<{ goods?: Prize } | false> {
      const reply = await submit<{ goods?: Prize }>(APIPATH.square_index_doShake, {}, { fail })
      return !!reply && prizeOf(reply)
    },

    loadActs(args: PagingArgs) {
      const options = { shape: toAct, fail }
      return hasLoaded(this.loadRows('acts', APIPATH.square_acts_listActs, args, options))
    },

    loadActsDetail(args: ById) {
      const options = { from: 'datas', shape: ifAny(toAct), fail }
      return this.loadRecord('actsDetail', APIPATH.square_acts_detail, args, options)
    },

    /** Loads the participants of an activity. No screen uses it. */
    joinUsers(args: PagingArgs & ById) {
      const options = { from: 'joins', fail }
      return hasLoaded(this.loadRows('joinUser', APIPATH.square_acts_joinUser, args, options))
    },

    loadAuctionUsers(args: ById) {
      const options = { fail, onePage: true }
      return hasLoaded(
        this.loadRows('auctionUser', APIPATH.square_acts_auctionStats, args, options),
      )
    },

    loadAuctionPrice(args: ById) {
      const options = { from: '', shape: toAuctionPrice, fail }
      return this.loadRecord('auctionPrice', APIPATH.square_acts_minPrice, args, options)
    },

    /** Adds one draw or bid to the open activity. */
    doGame({ id }: ById) {
      if (this.actsDetail?.id === id) this.actsDetail.joins++
    },

    /** Adds coins to the user's total bid. That total has to be loaded before, with `loadAuctionPrice`. */
    async doAuctionGame(args: ById & { coins: number }): Promise<boolean> {
      const paid = () => this.auctionPrice?.paiedCoins ?? 0
      const from = paid()
      const reply = await ask(APIPATH.square_acts_doAuction, args, {
        handlesFailure: true,
        isWrite: true,
        from,
      })
      let done = succeeded(reply)
      let failure = fail
      // If the response was lost, the user's total shows whether the bid was accepted. Bidding again would pay twice.
      if (reply === undefined) {
        const { found } = await loadQuietly(() => this.loadAuctionPrice({ id: args.id }))
        if (found) done = paid() === from + args.coins
        else failure = '未收到出价结果，请先查看已付Kiv币'
      }
      if (!done) showRefusal(reply, failure)
      if (done) this.doGame(args)
      return done
    },

    /** Draws once. `goods` is missing if the user has won nothing. */
    async doLotteryGame(args: ById): Promise<{ goods?: Prize } | false> {
      const reply = await submit<{ goods?: Prize }>(APIPATH.square_acts_doLottery, args, { fail })
      if (reply) this.doGame(args)
      return !!reply && prizeOf(reply)
    },

    /** Loads the user's cards and items. Returns the number of rows that arrived, or false. */
    loadVCard(args: CardFilter) {
      return this.loadRows('vcards', APIPATH.square_mine_vcards, args, {
        from: 'mcards',
        fail,
      })
    },

    /** Returns whether a card has expired or was used on another phone. */
    async isCardGone({ id }: OwnedCard, ustype: number | string): Promise<boolean> {
      const cards = new Rows<OwnedCard>({ rows: [] })
      const args = { isuse: 0, ustype, limit: MOST_ROWS }
      const options = { from: 'mcards', fail }
      if (!(await hasLoaded(cards.load(APIPATH.square_mine_vcards, args, options)))) return false
      return cards.shelf.rows.every((card) => card.id !== id || card.expire < now() / 1000)
    },

    /** Clears the chosen card if it can't be used any more. The user can then pay without it. */
    async checkCard(ustype: number | string) {
      const card = this.setCard
      const isGone = card && (await this.isCardGone(card, ustype))
      if (isGone && this.setCard?.id === card.id) this.setCard = null
    },

    /** Sets the delivery address of an item that the user owns. */
    doSetAddress(args: ById & { address: Address }) {
      return write(APIPATH.square_mine_setVcardShip, args, { fail })
    },

    /** Adds or edits an item of the user's station. Returns its id. */
    async doApply(args: ItemForm): Promise<number | false> {
      const reply = await submit<{ id: number }>(APIPATH.square_vcard_apply, args, { fail })
      return !!reply && reply.id
    },

    /** Loads the number of welfare items for a star. */
    async getNsize(args: { starid: number }): Promise<boolean> {
      const reply = await call<{ nsize: number }>(APIPATH.square_vcard_nsize, args, { fail })
      if (reply) this.nsize = reply.nsize || 0
      return !!reply
    },

    async loadStationStats(): Promise<boolean> {
      const reply = await call<{ stats: StationStats }>(APIPATH.square_vcard_stats, {}, { fail })
      if (reply) this.stationStats = reply.stats
      return !!reply
    },

    loadStationVcard(args: PagingArgs) {
      return hasLoaded(this.loadRows('stationVcard', APIPATH.square_vcard_mine, args, { fail }))
    },

    loadStationSnitem(args: PagingArgs) {
      const shape = (row: Exchange) => ({ ...row, attchs: row.attchs ?? {} })
      const options = { shape, fail }
      return hasLoaded(this.loadRows('stationSnitem', APIPATH.square_vcard_snitem, args, options))
    },

    /** Marks an exchanged item as shipped. */
    doship(args: { id: number; vcardid: number; trackno: string; express: string }) {
      return write(APIPATH.square_vcard_doship, args, { fail })
    },
  },
  {
    shared: ['config'],
  },
)
