import { APIPATH, Storage } from '@/libs/config'
import { getStorage } from '@/platform/storage'
import { defineModule, type PagingArgs } from '@/state/defineModule'

export interface MarketGoods {
  id: number
  idstr: string
  title: string
  amount: number
  /** 1 when they are sold. */
  status: number
  /** Seconds for which they are still for sale, from when the record came. */
  lsttime: number
  [field: string]: unknown
}

interface GoodsFilter extends PagingArgs {
  categoryid?: number
  isSearch?: unknown
  [filter: string]: unknown
}

/** The second-hand market. */
export const useMkSrv = defineModule(
  'mkSrv',
  () => ({
    list: [] as MarketGoods[],
    /** Goods that a search found. */
    Qlist: [] as MarketGoods[],
    /** The goods that a page shows. */
    detail: null as MarketGoods | null,
    /** Number of entries in the cart of custom merchandise. */
    cart: 0,
  }),
  {
    async loadList(args: GoodsFilter): Promise<number> {
      return (await this.loadRows(args.isSearch ? 'Qlist' : 'list', APIPATH.market_list, args)) || 0
    },

    /** Counts the cart that lies in the phone's storage. */
    getCart() {
      this.cart = getStorage<unknown[]>(Storage.onMKShopping)?.length ?? 0
    },
  },
)
