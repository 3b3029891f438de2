import type { SearchHits } from '@/state/searchHits'

/** Kinds of results in the global search: how each is shown, and which page it opens. */

export interface Tile {
  picture: string
  /** Shows the whole picture instead of filling the frame. */
  whole?: boolean
  /** Label on the corner of the picture. */
  label?: string
  sold?: boolean
  /** The offer has expired. */
  ended?: boolean
  title: string
  /** Props for `PriceText`. */
  price?: { amount: number; unit?: string; plain?: boolean }
  /** Price formatted by the service, as HTML. Replaces `price`. */
  priceHtml?: string
  about?: string
  /** Picture shown before `about`. */
  avatar?: string
  page: string
  query: Record<string, unknown>
}

interface SearchKind<Hit> {
  name: string
  icon: string
  /** Page with the full list. */
  list: string
  tile: (hit: Hit, categories: readonly string[]) => Tile
}

/** In display order. */
export const searchKinds: { [Kind in keyof SearchHits]: SearchKind<SearchHits[Kind]> } = {
  resource: {
    name: '应援资源',
    icon: '/static/image/index/1.png',
    list: '/pages/resource/list',
    tile: ({ id, ads, typens, title, sprice, adress }) => ({
      picture: ads,
      label: typens,
      title,
      priceHtml: sprice,
      about: adress,
      page: '/pages/resource/detail',
      query: { id },
    }),
  },
  custom: {
    name: '周边定制',
    icon: '/static/image/index/2.png',
    list: '/pages/market/customize',
    tile: ({ id, ads, name, price }) => ({
      picture: ads,
      whole: true,
      title: name,
      price: { amount: price, unit: '/件' },
      page: '/pages/market/custom',
      query: { spuid: id },
    }),
  },
  market: {
    name: '二手物品',
    icon: '/static/image/index/3.png',
    list: '/pages/market/list',
    tile: ({ idstr, ads, status, title, amount }) => ({
      picture: ads,
      sold: status === 1,
      title,
      price: { amount },
      page: '/pages/market/detail',
      query: { idstr },
    }),
  },
  skill: {
    name: '技能服务',
    icon: '/static/image/index/1.png',
    list: '/pages/skill/list',
    tile: ({ idstr, ads, ostype, title, price }, categories) => ({
      picture: ads,
      label: categories[ostype],
      title,
      price: { amount: price },
      page: '/pages/skill/detailv2',
      query: { idstr },
    }),
  },
  idols: {
    name: '经费项目',
    icon: '/static/image/index/5.png',
    list: '/pages/idols/list',
    tile: ({ id, ads, isexpire, title, value, amount, unit = '', avatar, nickname }) => ({
      picture: ads,
      ended: isexpire === 1,
      title,
      // Projects without an `amount` have no target.
      price: { amount: value || 0, unit: amount ? `/${amount}${unit}` : unit, plain: true },
      about: nickname,
      avatar,
      page: '/pages/idols/detail',
      query: { id },
    }),
  },
  small: {
    name: '官方商城',
    icon: '/static/image/index/6.png',
    list: '/pages/mall/list',
    tile: ({ id, ads, name, amount }) => ({
      picture: ads,
      title: name,
      price: { amount, unit: '起' },
      page: '/pages/mall/detail',
      query: { id },
    }),
  },
}
