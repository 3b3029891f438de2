import type { GoodsFilter } from './mkSrv'

/** What a search among second-hand goods asks for. */
export type GoodsSearch = Required<GoodsFilter>

export const allGoods = (): GoodsSearch => ({
  query: '',
  categoryid: 0,
  minprice: '',
  maxprice: '',
  isSearch: true,
})
