/** What the search through everything finds: how a hit of each kind looks, and where it leads. */

type Hit = Record<string, unknown>

export interface Tile {
  picture: string
  /** Over the corner of the picture. */
  label?: string
  /** A badge for things that are no longer there to be had. */
  badge?: string
  title: string
  price?: string
  /** A price that the service has set already, as HTML. */
  priceHtml?: string
  about?: string
  /** The picture of whom it is about. */
  avatar?: string
  page: string
  query: Record<string, unknown>
}

export interface SearchKind {
  key: string
  name: string
  icon: string
  /** The page with all of them. */
  list: string
  tile: (hit: Hit, categories: readonly string[]) => Tile
}

const words = (value: unknown) => (value == null ? '' : String(value as string | number))
const money = (value: unknown) => `¥${words(value)}`

/** In the order in which they stand. */
export const searchKinds: readonly SearchKind[] = [
  {
    key: 'resource',
    name: '应援资源',
    icon: '/static/image/index/1.png',
    list: '/pages/resource/list',
    tile: ({ id, ads, typens, title, sprice, adress }) => ({
      picture: words(ads),
      label: words(typens),
      title: words(title),
      priceHtml: words(sprice),
      about: words(adress),
      page: '/pages/resource/detail',
      query: { id },
    }),
  },
  {
    key: 'custom',
    name: '周边定制',
    icon: '/static/image/index/2.png',
    list: '/pages/market/customize',
    tile: ({ id, ads, name, price }) => ({
      picture: words(ads),
      title: words(name),
      price: `${words(price)}/件`,
      page: '/pages/market/custom',
      query: { spuid: id },
    }),
  },
  {
    key: 'market',
    name: '二手物品',
    icon: '/static/image/index/3.png',
    list: '/pages/market/list',
    tile: ({ idstr, ads, status, title, amount }) => ({
      picture: words(ads),
      badge: Number(status) === 1 ? '/static/image/mine/selling.png' : undefined,
      title: words(title),
      price: money(amount),
      page: '/pages/market/detail',
      query: { idstr },
    }),
  },
  {
    key: 'skill',
    name: '技能服务',
    icon: '/static/image/index/1.png',
    list: '/pages/skill/list',
    tile: ({ idstr, ads, ostype, title, price }, categories) => ({
      picture: words(ads),
      label: categories[Number(ostype)],
      title: words(title),
      price: money(price),
      page: '/pages/skill/detailv2',
      query: { idstr },
    }),
  },
  {
    key: 'idols',
    name: '经费项目',
    icon: '/static/image/index/5.png',
    list: '/pages/idols/list',
    tile: ({ id, ads, isexpire, title, value, amount, unit, avatar, nickname }) => ({
      picture: words(ads),
      badge: Number(isexpire) === 1 ? '/static/image/resource/endImg.png' : undefined,
      title: words(title),
      // Some sell as much as is wanted.
      price: `${words(value)}${Number(amount) ? `/${words(amount)}` : ''}${words(unit)}`,
      about: words(nickname),
      avatar: words(avatar),
      page: '/pages/idols/detail',
      query: { id },
    }),
  },
  {
    key: 'small',
    name: '官方商城',
    icon: '/static/image/index/6.png',
    list: '/pages/mall/list',
    tile: ({ id, ads, name, amount }) => ({
      picture: words(ads),
      title: words(name),
      price: `${money(amount)}起`,
      page: '/pages/mall/detail',
      query: { id },
    }),
  },
]
