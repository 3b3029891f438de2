import { timesMoney } from '@/libs/core/money'

/** Custom merchandise: a product, and the variants that its attributes make. */

export interface AttributeValue {
  id: number
  name: string
  /** How many variants have it. */
  skus: number
}

export interface Attribute {
  id: number
  name: string
  skus: number
  items: AttributeValue[]
}

export interface MerchandiseVariant {
  id: number
  title: string
  ads: string
  /** HTML of the service. */
  desc: string
  /** Yuan a piece; 0 is agreed with customer service. */
  price: number
  /** The least that one orders, 0 for any number. */
  minbuys: number
  /** The values that it has, by attribute. */
  attrs: Record<number, number[]>
}

export interface Merchandise {
  spu: { name: string; unit: string; ads: string; sharetext: string }
  attrs: Attribute[]
  skus: MerchandiseVariant[]
}

/** What was chosen of an attribute, with its names for cart and order. */
export interface ChosenValue {
  vid: number
  vname: string
  aname: string
}
export type Choice = Record<number, ChosenValue>

function choose({ attrs }: Merchandise, choice: Choice, attribute: number, value: number): Choice {
  const found = attrs.find(({ id }) => id === attribute)
  const chosen = found?.items.find(({ id }) => id === value)
  if (!found || !chosen) return choice
  return { ...choice, [attribute]: { vid: value, vname: chosen.name, aname: found.name } }
}

/** All that the first variant with a value is made of. */
function chooseLike(product: Merchandise, choice: Choice, attribute: number, value: number) {
  const variant = product.skus.find(({ attrs }) => attrs[attribute]?.includes(value))
  return Object.entries(variant?.attrs ?? {}).reduce(
    (made, [id, [first]]) => choose(product, made, Number(id), first!),
    choice,
  )
}

/** What stands there at first: a variant with the first value that has one. */
export function firstChoice(product: Merchandise): Choice {
  const [first] = product.attrs
  const value = first?.items.find(({ skus }) => skus > 0)
  return first && value ? chooseLike(product, {}, first.id, value.id) : {}
}

/** A value was tapped. One of the first attribute brings the others along. */
export function chooseValue(
  product: Merchandise,
  choice: Choice,
  attribute: number,
  value: number,
): Choice {
  const made = choose(product, choice, attribute, value)
  const isFirst = product.attrs[0]?.id === attribute
  return isFirst ? chooseLike(product, made, attribute, value) : made
}

/** The variant that is made so; nobody makes every combination. */
export function variantOf({ skus }: Merchandise, choice: Choice): MerchandiseVariant | undefined {
  const wanted = Object.entries(choice)
  if (!wanted.length) return undefined
  return skus.find(({ attrs }) => wanted.every(([id, { vid }]) => attrs[Number(id)]?.includes(vid)))
}

export const choiceText = (choice: Choice) =>
  Object.values(choice)
    .map(({ vname }) => vname)
    .join('/')

/** A variant in the cart. */
export interface CartEntry {
  isSelect: boolean
  args: { price: number; nums: number; remark: string }
  sku: {
    skuid: number
    /** The product of which it is a variant. */
    spuid?: number
    title: string
    ads: string
    desc: string
    minbuys: number
    unit: string
    attrs: Choice
  }
}

/** How many pieces of a variant can be ordered at once. */
export const MOST_PIECES = 99_999

/** Why so many pieces of a variant can't go into the cart. */
export function cartObstacle(
  variant: Pick<MerchandiseVariant, 'price' | 'minbuys'> | undefined,
  nums: number,
): string | undefined {
  if (!(nums >= 1)) return '请填写数量'
  if (nums > MOST_PIECES) return `一次最多购买${MOST_PIECES}件`
  if (!variant || variant.price < 0.01) return '待协商价格物品不允许添加购物车哟.'
  return nums < variant.minbuys ? '购买数量不能低于最低购买量哟.' : undefined
}

export const entryAmount = ({ args: { price, nums } }: CartEntry) => timesMoney(price, nums)
