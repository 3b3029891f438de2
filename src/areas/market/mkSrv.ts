import type { BidTerms } from '@/components/auctions/bids'
import { APIPATH, Storage } from '@/libs/config'
import { ask, call, parseAttachments, showToast, submit, succeeded } from '@/libs/core'
import { withLists } from '@/libs/numberedLists'
import { withPlainText } from '@/libs/plainText'
import { now } from '@/platform/clock'
import { getStorage } from '@/platform/storage'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import {
  FIXED_PRICE,
  type GoodsPlace,
  type GoodsRow,
  type MarketConfig,
  type MarketGoods,
  type OwnGoods,
  type SentGoods,
  type Standing,
} from './marketRecord'

export interface GoodsFilter {
  /** 0 for all categories. */
  categoryid: number
  query: string
  minprice?: string
  maxprice?: string
  /** Stores the result in `Qlist`, so that the browsed list stays unchanged. */
  isSearch?: true
}

/** The fields of goods that a chat about them needs. */
export type BasicGoods = Pick<MarketGoods, 'id' | 'idstr' | 'userid' | 'title' | 'ads' | 'amount'>

export const ALL_GOODS: GoodsFilter = { categoryid: 0, query: '' }

/** The second-hand market. */
export const useMkSrv = defineModule(
  'mkSrv',
  () => ({
    list: [] as GoodsRow[],
    /** Search results. */
    Qlist: [] as GoodsRow[],
    config: null as MarketConfig | null,
    /** Goods that the user has put up for sale. */
    mines: [] as OwnGoods[],
    /** Number of entries in the cart of custom merchandise. */
    cart: 0,
  }),
  {
    async loadList(args: GoodsFilter & PagingArgs): Promise<number> {
      const onReply = ({ config }: { config?: Partial<MarketConfig> }) => this.setConfig(config)
      const key = args.isSearch ? 'Qlist' : 'list'
      return (await this.loadRows(key, APIPATH.market_list, args, { onReply })) || 0
    },

    /**
     * Loads the configuration of the market if it is missing. The service sends it with the list of goods. The lists
     * stay unchanged.
     */
    async needConfig(): Promise<boolean> {
      if (this.config?.category?.length) return true
      const firstPage = { ...ALL_GOODS, ismore: false, offset: 0, limit: 1 }
      const reply = await ask<{ config?: Partial<MarketConfig> }>(APIPATH.market_list, firstPage)
      if (succeeded(reply)) this.setConfig(reply.config)
      return !!this.config
    },

    /** Stores the configuration. If it is empty, the known one stays. */
    setConfig(sent?: Partial<MarketConfig>) {
      if (sent) this.config = { category: [], ...this.config, ...withLists(sent, 'category') }
    },

    async loadDetail(goods: { idstr: string; id?: number }): Promise<MarketGoods | undefined> {
      const reply = await call<{ datas: SentGoods }>(APIPATH.market_detail, goods)
      if (!reply?.datas) return undefined
      const { location, lsttime, ...datas } = reply.datas
      return {
        ...withPlainText(datas, 'desc'),
        // Goods without a sale mode have a fixed price.
        optype: datas.optype || FIXED_PRICE,
        thumbs: datas.thumbs ?? [],
        location: location ? (parseAttachments(location) as GoodsPlace) : null,
        end: now() + lsttime * 1000,
      }
    },

    /** Loads the bidders of an auction with their totals, the highest first. */
    async loadAuctionList(goods: { goodsid: number }): Promise<Standing[] | undefined> {
      const reply = await call<{ datas: Standing[] | null }>(APIPATH.market_auction_stats, goods)
      return reply && (reply.datas ?? [])
    },

    async loadMinprice(goods: { goodsid: number }): Promise<BidTerms | undefined> {
      return call<BidTerms>(APIPATH.market_auction_minprice, goods, { handlesFailure: true })
    },

    async loadBasic(goods: { id: number }): Promise<BasicGoods | undefined> {
      const options = { fail: '请求数据加载异常,请稍后再试.', handlesFailure: true }
      return (await call<{ datas: BasicGoods }>(APIPATH.market_detailbasic, goods, options))?.datas
    },

    loadMyGoods(args: PagingArgs = {}) {
      return this.loadRows('mines', APIPATH.market_mines, args)
    },

    /** Updates goods in the user's own list. */
    changeOwn(id: number, fields: Partial<OwnGoods>) {
      this.mines = this.mines.map((goods) => (goods.id === id ? { ...goods, ...fields } : goods))
    },

    /** Moves goods to the top of the market. */
    async doReflush(goods: { id: number }) {
      if (await submit(APIPATH.market_reflush, goods, { fail: '目前网络拥堵,请重试.' })) {
        showToast('二手物品已刷新,刷新将会提高排序.')
      }
    },

    /** Updates the number of entries in the stored cart. */
    getCart() {
      this.cart = getStorage(Storage.onMKShopping)?.length ?? 0
    },
  },
)
