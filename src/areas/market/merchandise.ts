import { timesMoney } from '@/libs/core/money'

/** Custom merchandise: a product comes in variants, one per available combination of attribute values. */

export interface AttributeValue {
  id: number
  name: string
  /** Number of variants with this value. */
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
  /** HTML from the service. */
  desc: string
  /** Yuan per piece. With 0, the price is agreed with customer service. */
  price: number
  /** Minimum number of pieces per order; 0 for none. */
  minbuys: number
  /** Ids of the variant's values, by attribute id. */
  attrs: Record<number, number[]>
}

export interface Merchandise {
  spu: { name: string; unit: string; ads: string; sharetext: string }
  attrs: Attribute[]
  skus: MerchandiseVariant[]
}

/** The chosen value of an attribute, with the names for the cart and the order. */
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

/** Chooses all values of the first variant that has the given value. */
function chooseLike(product: Merchandise, choice: Choice, attribute: number, value: number) {
  const variant = product.skus.find(({ attrs }) => attrs[attribute]?.includes(value))
  return Object.entries(variant?.attrs ?? {}).reduce(
    (made, [id, [first]]) => choose(product, made, Number(id), first!),
    choice,
  )
}

/** Returns the initial choice: a variant with the first available value. */
export function firstChoice(product: Merchandise): Choice {
  const [first] = product.attrs
  const value = first?.items.find(({ skus }) => skus > 0)
  return first && value ? chooseLike(product, {}, first.id, value.id) : {}
}

/**
 * Returns the choice after a tap on a value. A value of the first attribute also selects matching values of the others.
 */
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

/** Returns the variant with the chosen values. Not every combination is available. */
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
    /** Id of the variant's product. Missing in entries that older versions of the app stored. */
    spuid?: number
    title: string
    ads: string
    desc: string
    minbuys: number
    unit: string
    attrs: Choice
  }
}

/** Maximum number of pieces of a variant per order. */
export const MOST_PIECES = 99_999

/** Returns why this number of pieces can't be added to the cart, or `undefined` if it can. */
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
