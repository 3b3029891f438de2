import type { PayChoice, RemarkField } from '@/areas/order/orderRecord'
import { placeOrder } from '@/areas/order/orderService'
import type { GoodsChoice } from '@/areas/payment/goodsChoice'
import { APIPATH } from '@/libs/config'
import { call, parseAttachments, write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { Address } from '@/state/userRecord'
import type {
  MallDetail,
  MallGoods,
  MallShop,
  MallTag,
  RecommendedShop,
  SentGoods,
  SubscribedShop,
} from './mallRecord'

export type GoodsFilter = PagingArgs & {
  tagid?: number
  query?: string
  shopid?: number
  /** Set by the search page, which has a list of its own. */
  search?: boolean
}

export interface MallOrder extends PayChoice {
  items: { id: number; goodsid: number; name: string; nums: number; price: number }[]
  address: Address
  remarks: RemarkField[]
}

const fail = '网络发送抖动,请重试.'

const ALL: MallTag = { id: 0, name: '全部' }
const toGoods = ({ adssize, ...goods }: SentGoods): MallGoods => ({
  ...goods,
  ...(adssize && { adssize: parseAttachments(adssize) as MallGoods['adssize'] }),
})

export const useMallSrv = defineModule(
  'mallSrv',
  () => ({
    /** Goods of the mall tab, of the search page, and of a single shop. */
    Glist: [] as MallGoods[],
    Qlist: [] as MallGoods[],
    shopList: [] as MallGoods[],
    config: { tags: [ALL] },
    recomends: [] as RecommendedShop[],
    subscribs: [] as SubscribedShop[],
  }),
  {
    /** Loads the tags and the recommended shops. Returns whether it succeeded. */
    async loadConfig(): Promise<boolean> {
      const reply = await call<{ config?: { tags?: MallTag[] }; list?: RecommendedShop[] }>(
        APIPATH.small_config,
        {},
        { fail },
      )
      if (!reply) return false
      const { config, list } = reply
      this.initSet({ config: { tags: [ALL, ...(config?.tags ?? [])] }, recomends: list ?? [] })
      return true
    },

    loadList(args: GoodsFilter) {
      const list = args.shopid ? 'shopList' : args.search ? 'Qlist' : 'Glist'
      return this.loadRows(list, APIPATH.small_goods, args, {
        shape: (goods) => toGoods(goods as SentGoods),
      })
    },

    async loadGoods(goods: { id: number }): Promise<MallDetail | undefined> {
      return (await call<{ datas: MallDetail }>(APIPATH.small_detail, goods, { fail }))?.datas
    },

    async loadShop(shop: { id: number }): Promise<MallShop | undefined> {
      return (await call<{ shop: MallShop }>(APIPATH.small_shop, shop, { fail }))?.shop
    },

    /**
     * Loads how many pieces of each variant the user has already bought. A failure stays silent, because the service
     * checks the limits again when it receives the order.
     */
    async loadBuyStats(goods: { goodsid: number }): Promise<GoodsChoice> {
      const options = { fail: false, handlesFailure: true } as const
      const reply = await call<{ stats: GoodsChoice }>(APIPATH.small_buystats, goods, options)
      return reply?.stats ?? {}
    },

    loadMySubscribs(args: PagingArgs = {}) {
      return this.loadRows('subscribs', APIPATH.small_mysubscribs, args, {
        offsetField: 'start',
        fail,
      })
    },

    /** Subscribes to a shop (1) or unsubscribes (0). */
    doSubscrib: (body: { status: 0 | 1; shopid: number }) =>
      write(APIPATH.small_subscrib, body, { fail }),

    /** Returns the unchanged response: the payment panel shows why the service refused the order. */
    buildOrder: (order: MallOrder) => placeOrder(APIPATH.small_build, order),
  },
  { shared: ['Glist', 'Qlist', 'shopList', 'config', 'recomends'] },
)
