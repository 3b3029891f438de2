import { HOUR } from '@/libs/core/dates'
import { formatPrice } from '@/libs/core/money'
import { given, type Rule } from '@/libs/validator'
import type { NamedStar } from './namedStar'

/** Pomelos that fans buy for a star, and trees that they claim together. Weights are in 斤 (500 g). */

interface Person {
  nick: string
  avatar: string
}

export interface FarmGoods {
  goodsid: number
  name: string
  desc: string
  src: string
  /** Price and weight of one portion. */
  price: number
  weight: number
  /** Total weight on offer (`ttlweight`) and weight sold so far (`saleweight`). */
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
  /** 1 when the parcel goes to the party branch, which distributes the pomelos. */
  issend: number
}

export interface FarmConfig {
  /** The goods on sale. */
  goods: FarmGoods[]
  /** Weight that fans have to buy to claim one tree; 0 if unknown. */
  treeWeight: number
  /** Names of the regions by their key. */
  citys: Record<string, string>
  /** Address of the party branch. */
  txparty: FarmAddress
}

/** The weight that a fan has bought (`weight`), and the part that was shipped (`lweight`). */
export interface FarmTotals {
  weight: number
  lweight: number
  /** Number of shipped parcels. */
  ltimes: number
  /** By goods id: the weight that is still to be shipped, and the number of portions that aren't in a parcel yet. */
  goods: Record<number, { weight: number; nsize: number }>
}

export interface Farm {
  config: FarmConfig
  mine: FarmTotals
}

/** A star in the ranking. */
export interface FarmStar {
  starid: number
  star: string
  avatar: string
  /** Number of trees claimed in the star's name. */
  tree: number
  weight: number
}

export interface FarmPurchase {
  id: number
  user: Person
  weight: number
  addtime: number
}

/** States of a group. It is open until it reaches its weight (`DONE`) or its time runs out (`FAILED`). */
export const [OPEN, DONE, FAILED] = [0, 1, 2] as const

export interface FarmGroup {
  id: number
  status: typeof OPEN | typeof DONE | typeof FAILED
  star: NamedStar
  user: Person
  /** Required weight (`weight`) and weight bought so far (`sales`). */
  weight: number
  sales: number
  expire: number
}

export interface GroupDetail extends Omit<FarmGroup, 'user' | 'sales'> {
  /** Number of the claim. */
  sn: string
  starid: number
  sponsor: Person
  tree: number
  /** Time at which the group reached its weight; 0 before. */
  stime: number
  users: FarmPurchase[]
}

/** States of a parcel. It can only be changed while it is `WAITING`. */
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

/** Request for a new parcel (id 0), or a change to an existing one. */
export interface ShipmentForm {
  id: number
  goodsid: number
  nsize: number
  address: FarmAddress
}

/** The form and the local service share these rules. */
export const addressRules: readonly Rule<keyof FarmAddress>[] = [
  given('name', '请填写收货人'),
  given('tel', '请填写手机号码'),
  given('citykey', '请选择所在地区'),
  given('city', '请填写所在市（区/ 县）'),
  given('address', '请填写详细地址'),
]

export const NO_MORE = '发货数量不的超过剩余数量'

/** Names of all goods of the campaign, including those that are no longer on sale. */
const GOODS: Record<number, string> = { 1: '白柚', 2: '红柚' }

/** Returns the name of goods, which may no longer be on sale. */
export const nameOfGoods = (id: number, onSale: readonly FarmGoods[] = []) =>
  onSale.find(({ goodsid }) => goodsid === id)?.name ?? GOODS[id] ?? '柚子'

/** Returns the goods that a user can have in a parcel: those on sale, and those that they bought earlier. */
export function goodsToShip({ config, mine }: Farm): { id: number; name: string }[] {
  const bought = Object.keys(mine.goods).map(Number)
  const ids = new Set([...config.goods.map(({ goodsid }) => goodsid), ...bought])
  return [...ids].map((id) => ({ id, name: nameOfGoods(id, config.goods) }))
}

/** Returns the number of whole portions that are left. */
export const portionsLeft = ({ ttlweight, saleweight, weight }: FarmGoods) =>
  Math.floor((ttlweight - saleweight) / weight)

/** Returns the progress of a group. It can exceed 100%. */
export const filled = ({ sales, weight }: Pick<FarmGroup, 'sales' | 'weight'>) =>
  `${formatPrice(weight ? (100 * sales) / weight : 0)}%`

/** Returns the whole hours until a group ends. */
export const hoursLeft = ({ expire }: Pick<FarmGroup, 'expire'>, time: number) =>
  Math.max(Math.floor((expire - time) / HOUR), 0)
