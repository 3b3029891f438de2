import { HOUR } from '@/libs/core/dates'
import { formatPrice } from '@/libs/core/money'
import { given, type Rule } from '@/libs/validator'

/** Pomelos that fans buy for a star, and the trees that they claim together. Weights are in 斤. */

interface Person {
  nick: string
  avatar: string
}

export interface FarmGoods {
  goodsid: number
  name: string
  desc: string
  src: string
  /** Of a portion, as is its weight. */
  price: number
  weight: number
  /** On offer in all, and sold so far. */
  ttlweight: number
  saleweight: number
}

export interface FarmAddress {
  name: string
  tel: string
  citykey: string
  /** City and district. */
  city: string
  address: string
  /** 1 when the pomelos are left to the party branch, which gives them on. */
  issend: number
}

export interface FarmConfig {
  goods: FarmGoods[]
  /** What has to be bought for one tree. */
  treeWeight: number
  /** Names of the regions by their key. */
  citys: Record<string, string>
  /** Where the party branch is. */
  txparty: FarmAddress
}

/** What a fan has bought, and what of it was sent. */
export interface FarmTotals {
  weight: number
  lweight: number
  /** How many parcels were sent. */
  ltimes: number
  /** By the id of the goods: what is still to be sent, and the portions that no parcel has yet. */
  goods: Record<number, { weight: number; nsize: number }>
}

/** A star in the ranking. */
export interface FarmStar {
  starid: number
  star: string
  avatar: string
  /** Claimed in the star's name. */
  tree: number
  weight: number
}

export interface FarmPurchase {
  id: number
  user: Person
  weight: number
  addtime: number
}

/** A group is open until it has its weight, or its time is over. */
export const [OPEN, DONE, FAILED] = [0, 1, 2] as const

export interface FarmGroup {
  id: number
  status: typeof OPEN | typeof DONE | typeof FAILED
  star: { star: string; avatar: string }
  user: Person
  /** What has to be bought, and what was. */
  weight: number
  sales: number
  expire: number
}

export interface GroupDetail extends Omit<FarmGroup, 'user' | 'sales'> {
  /** The number of the claim. */
  sn: string
  starid: number
  sponsor: Person
  tree: number
  /** When it had its weight; 0 before. */
  stime: number
  users: FarmPurchase[]
}

/** A parcel can be changed while it waits. */
export const [WAITING, PACKED, SENT, DELETED] = [0, 1, 2, 4] as const

export interface Shipment {
  id: number
  goodsid: number
  nsize: number
  weight: number
  status: typeof WAITING | typeof PACKED | typeof SENT
  attchs: FarmAddress
  shipno: string
  shipname: string
}

/** Which parcel is asked for, or changed. */
export interface ShipmentForm {
  id: number
  goodsid: number
  nsize: number
  address: FarmAddress
}

/** The form and the service ask for the same. */
export const addressRules: readonly Rule<keyof FarmAddress>[] = [
  given('name', '请填写收货人'),
  given('tel', '请填写手机号码'),
  given('citykey', '请选择所在地区'),
  given('city', '请填写所在市（区/ 县）'),
  given('address', '请填写详细地址'),
]

export const NO_MORE = '发货数量不的超过剩余数量'

/** How many whole portions are left. */
export const portionsLeft = ({ ttlweight, saleweight, weight }: FarmGoods) =>
  Math.floor((ttlweight - saleweight) / weight)

/** How far a group has come; more than it needs may be bought. */
export const filled = ({ sales, weight }: Pick<FarmGroup, 'sales' | 'weight'>) =>
  `${formatPrice((100 * sales) / weight)}%`

/** Whole hours until a group ends. */
export const hoursLeft = ({ expire }: Pick<FarmGroup, 'expire'>, time: number) =>
  Math.max(Math.floor((expire - time) / HOUR), 0)
