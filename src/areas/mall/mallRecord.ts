import type { Variant } from '@/areas/payment/goodsChoice'
import type { RemarkField } from '@/areas/order/orderRecord'
import type { PictureSize } from '@/state/configSrv'

/** Records of the official mall. */

/** Goods in a list. */
export interface MallGoods {
  id: number
  name: string
  ads: string
  adssize?: PictureSize | null
  /** External page of the goods. Without it, the app's own page opens. */
  link?: string
  shop?: { logo: string; name: string }
  sales?: number
  amount?: number
}

/** Goods as received: the size of the picture is a JSON string. */
export type SentGoods = Omit<MallGoods, 'adssize'> & { adssize?: string }

export interface MallVariant extends Omit<Variant, 'icon'> {
  ads: string
}

export interface MallDetail {
  id: number
  name: string
  ads: string
  /** Description by the shop, as HTML. */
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
  shop?: { name: string; logo: string; desc: string }
  sharelink: string
  sharetext: string
}

export interface MallShop {
  logo: string
  name: string
  /** Number of goods, and of users who subscribe to the shop. */
  goods: number
  subscribs: number
  issub: 0 | 1
  desc: string
}

export interface MallTag {
  id: number
  name: string
}

export interface RecommendedShop {
  id: number
  logo: string
  name: string
}

/** A shop that notifies the user about new goods. */
export interface SubscribedShop {
  id: number
  name: string
  avatar: string
  activitys: number
  subscribs?: number
}

/** Returns the postage to a region. It is unknown without a region, unless delivery is free everywhere. */
export function freightOf(
  { postage, remtepostage }: Pick<MallDetail, 'postage' | 'remtepostage'>,
  citykey: string | undefined,
  isRemote: boolean,
): number | undefined {
  if (!postage && !remtepostage) return 0
  return citykey ? (isRemote ? remtepostage : postage) || 0 : undefined
}
