import { choicesOf } from '@/libs/numberedLists'
import type { MarketTerms } from '@/state/configSrv'
import { ALL_GOODS, type GoodsFilter } from './mkSrv'

/** Filter of a search for second-hand goods. */
export type GoodsSearch = Required<GoodsFilter>

/** Returns the categories of a search. The first one means "all". */
export const categoriesOf = ({ category: [all, ...others] = [] }: MarketTerms) =>
  choicesOf([all || '全部', ...others])

export const allGoods = (): GoodsSearch => ({
  ...ALL_GOODS,
  minprice: '',
  maxprice: '',
  isSearch: true,
})
