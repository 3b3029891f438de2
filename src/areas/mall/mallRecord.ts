import type { Variant } from '@/areas/payment/goodsChoice'
import type { RemarkField } from '@/areas/order/orderRecord'
import type { PictureSize } from '@/state/configSrv'

/** The records of the official mall, as the service sends them. */

/** Goods in a list. */
export interface MallGoods {
  id: number
  name: string
  ads: string
  adssize?: PictureSize | null
  /** A page of its own; without one the goods page shows it. */
  link?: string
  shop?: { logo: string; name: string }
  sales?: number
  amount?: number
}

/** The size of a picture comes as JSON text. */
export type SentGoods = Omit<MallGoods, 'adssize'> & { adssize?: string }

export interface MallVariant extends Omit<Variant, 'icon'> {
  ads: string
}

export interface MallDetail {
  id: number
  name: string
  ads: string
  /** Typed by the shop, as HTML. */
  desc: string
  thumbs: string[]
  goods: MallVariant[]
  minprice: number
  amount: number
  sales: number
  postage: number
  remtepostage: number
  isremark: number
  remarks: Pick<RemarkField, 'name' | 'isempty'>[]
  shopid: number
  shop: { name: string; logo: string; desc: string }
  sharelink: string
  sharetext: string
}

export interface MallShop {
  logo: string
  name: string
  /** How many goods it has, and how many people are told of new ones. */
  goods: number
  subscribs: number
  issub: 0 | 1
  desc: string
}

export interface MallTag {
  id: number
  name: string
}

/** A shop that the mall recommends. */
export interface RecommendedShop {
  id: number
  logo: string
  name: string
}

/** A shop whose new goods the user is told of. */
export interface SubscribedShop {
  id: number
  name: string
  avatar: string
  activitys: number
  subscribs?: number
}

/** The postage of goods to a region. It is unknown without a region, unless delivery is free everywhere. */
export function freightOf(
  { postage, remtepostage }: Pick<MallDetail, 'postage' | 'remtepostage'>,
  citykey: string | undefined,
  isRemote: boolean,
): number | undefined {
  if (!postage && !remtepostage) return 0
  return citykey ? (isRemote ? remtepostage : postage) || 0 : undefined
}
