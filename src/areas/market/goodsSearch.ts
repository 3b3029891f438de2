import { choicesOf } from '@/libs/numberedLists'
import type { MarketTerms } from '@/state/configSrv'
import type { GoodsFilter } from './mkSrv'

/** What a search among second-hand goods asks for. */
export type GoodsSearch = Required<GoodsFilter>

/** The categories for a search. The first one stands for all goods. */
export const categoriesOf = ({ category: [all, ...others] = [] }: MarketTerms) =>
  choicesOf([all || '全部', ...others])

export const allGoods = (): GoodsSearch => ({
  query: '',
  categoryid: 0,
  minprice: '',
  maxprice: '',
  isSearch: true,
})
