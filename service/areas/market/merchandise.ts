/*
 * Serves a fixed catalogue of made-to-order merchandise and turns a buyer's selection into an
 * unpaid order. Each sample is expanded at load into one variant per available combination of
 * attribute values, with ids computed from positions, so reordering the values changes what an id
 * refers to. Lists, details and search read this catalogue, and an order looks up each line in it
 * again, so names and prices never come from the request. Once the new order exists, the same
 * variants are taken out of the buyer's older unpaid orders.
 */
import { KIND, MOST_REMARK } from '@/areas/order/orderRecord'
import type { MerchandiseRow } from '@/areas/market/cmSrv'
import {
  MOST_PIECES,
  type Attribute,
  type Merchandise,
  type MerchandiseVariant,
} from '@/areas/market/merchandise'
import type { LineNeeds, OrderLine } from '@/areas/order/orderRecord'
import { timesMoney } from '@/libs/core/money'
import { USAGE } from '@/state/squareRecord'
import {
  area,
  number,
  page,
  refuse,
  refuseAccess,
  rowsOf,
  text,
  typedText,
  type Body,
} from '../../core/area'
import { art, nextId } from '../../core/db'
import { addToPriceDesk } from '../../core/prices'
import { addSearch } from '../home/search'
import {
  awaitsPayer,
  buildOrder,
  changeOrder,
  findOrders,
  keepOthers,
  type Order,
} from '../order/orders'
import { chosenAddress } from '../user/addresses'

/** Custom merchandise and the orders for it. */

interface Product extends Merchandise {
  id: number
  tagid: string
}

/** Attributes with the names of their values. */
type Made = [name: string, values: string[]][]

interface Sample {
  id: number
  name: string
  unit: string
  emoji: string
  tagid: string
  made: Made
  /** Price per piece in yuan, by the indexes of the values. Undefined if the combination isn't available. */
  price: (...places: number[]) => number | undefined
  /**
   * Without it the minimum is 0, so a single piece can be ordered.
   */
  minbuys?: number
}

/**
 * Builds each combination of value indexes, with the last attribute changing fastest. Two
 * attributes with two values each give [0,0], [0,1], [1,0], [1,1]. Without attributes the result
 * is one empty row, hence one variant.
 */
const places = (made: Made): number[][] =>
  made.reduce<number[][]>(
    (all, [, values]) => all.flatMap((row) => values.map((_, index) => [...row, index])),
    [[]],
  )

/**
 * Product 4 gets the attributes 41 and 42, and attribute 41 the values 411 and 412. An eleventh
 * entry would collide with the next parent's first id: 4 * 10 + 10 + 1 = 51.
 */
const attributeId = (product: number, index: number) => product * 10 + index + 1
const valueId = (attribute: number, index: number) => attribute * 10 + index + 1

function product({ id, name, unit, emoji, tagid, made, price, minbuys = 0 }: Sample): Product {
  // The index counts unavailable combinations too, so a gap doesn't shift other ids: product 4 has
  // the variants 401, 402 and 403, and 404 is left out.
  const skus: MerchandiseVariant[] = places(made).flatMap((row, index) => {
    const cost = price(...row)
    // Only undefined drops a combination. A price of 0 keeps the variant visible, although
    // lineOf() refuses to sell it.
    if (cost === undefined) return []
    const words = row.map((place, at) => made[at]![1][place])
    // Pairs each attribute with its chosen value, so variant 402 gets { 41: [411], 42: [422] }.
    const attrs = row.map((place, at) => {
      const attribute = attributeId(id, at)
      return [attribute, [valueId(attribute, place)]] as [number, number[]]
    })
    return {
      id: id * 100 + index + 1,
      title: `${name} ${words.join(' ')}`,
      // Only the first variant has its own picture.
      ads: index ? '' : art(emoji, '640x480'),
      desc: `<p>${words.join('，')}。确认设计稿后 7 天发货。</p>`,
      price: cost,
      minbuys,
      attrs: Object.fromEntries(attrs),
    }
  })
  // Counts the variants that have a value. For product 4, velvet has 1 and the other cloth 2.
  const count = (attribute: number, value: number) =>
    skus.filter(({ attrs }) => attrs[attribute]?.includes(value)).length
  const attrs: Attribute[] = made.map(([title, values], at) => {
    const attribute = attributeId(id, at)
    const items = values.map((words, place) => {
      const value = valueId(attribute, place)
      return { id: value, name: words, skus: count(attribute, value) }
    })
    return { id: attribute, name: title, skus: skus.length, items }
  })
  const spu = {
    name,
    unit,
    ads: art(emoji, '640x480'),
    sharetext: `和同好一起定制${name}，在 Zelvo 下单`,
  }
  return { id, tagid, spu, attrs, skus }
}

const products = [
  product({
    id: 4,
    name: '应援手幅',
    unit: '条',
    emoji: 'scroll',
    tagid: '4',
    made: [
      ['尺寸', ['50×18cm', '60×20cm']],
      ['材质', ['无纺布', '绒面']],
    ],
    // The large size isn't available in velvet.
    price: (size, cloth) => (size && cloth ? undefined : 3.5 + size + cloth * 1.5),
    minbuys: 5,
  }),
  product({
    id: 5,
    name: '镭射小卡',
    unit: '套',
    emoji: 'joker',
    tagid: '2',
    made: [['张数', ['5张', '10张', '20张']]],
    // The argument is the position of the value, not a number of cards: 0 gives 6.
    price: (count) => [6, 10, 18][count],
  }),
  product({
    id: 6,
    name: '发光灯牌',
    unit: '块',
    emoji: 'light-bulb',
    tagid: '3',
    made: [['灯珠', ['单色', '七彩']]],
    price: (light) => [168, 0][light],
  }),
  product({
    id: 7,
    name: '生日海报',
    unit: '张',
    emoji: 'framed-picture',
    tagid: '5',
    made: [['尺寸', ['A3', 'A2']]],
    price: (size) => [9, 15][size],
  }),
]

// The desk gets the variant objects themselves, not copies, so a price set on them is also the
// price that lineOf() charges.
addToPriceDesk(
  () => products.flatMap(({ skus }) => skus),
  ({ title }) => title,
)

const rowOf = ({ id, spu, attrs }: Product): MerchandiseRow => ({
  id,
  name: spu.name,
  ads: spu.ads,
  icon: `/upfile/title/${encodeURIComponent(spu.name)}.svg`,
  attrs: attrs.map(({ items }) => items.map(({ name }) => name).join(' / ')).join('；'),
})

/** Some variants have no price yet. */
const cheapest = ({ skus }: Product) =>
  Math.min(...skus.flatMap(({ price }) => (price > 0 ? price : [])))

/**
 * Every name includes the empty string, so an empty query finds all products.
 */
const search = (words: string) => products.filter(({ spu }) => spu.name.includes(words))
addSearch('custom', (words) =>
  search(words).map((found) => ({ ...rowOf(found), price: cheapest(found) })),
)

/** The data that the buyer has to add before production. */
const needs = (): LineNeeds => ({
  size: '设计稿 3000×1100 像素，PNG 或 JPG',
  medias: null,
  remarks: [{ key: 'words', remark: '印刷文字', placehold: '林夏 25 岁生日快乐', val: '' }],
})

/** Returns an order line at the service's price. */
function lineOf(entry: Body): OrderLine {
  // Searches the variants of all products, because the request names only the variant. The
  // product's id and details are added to the match.
  const found = products.flatMap(({ id, skus, spu }) =>
    skus.filter((row) => row.id === number(entry.id)).map((row) => ({ ...row, spuid: id, spu })),
  )[0]
  if (!found) refuse('商品已下架')
  const { title, price, minbuys, spuid, spu, ads } = found
  const nums = number(entry.nums)
  // The check for an integer also refuses NaN and fractions, which the comparisons alone would let
  // through.
  if (!Number.isInteger(nums) || nums < 1 || nums > MOST_PIECES) refuse('购买数量不正确')
  if (price < 0.01) refuse('待协商价格物品请联系客服')
  if (nums < minbuys) refuse(`「${title}」最少购买${minbuys}${spu.unit}`)
  const remark = typedText(entry.remark, MOST_REMARK, `「${title}」的备注`)
  return {
    id: nextId('orderLine'),
    itemid: found.id,
    spuid,
    name: title,
    ads: ads || spu.ads,
    nums,
    amount: timesMoney(price, nums),
    desc: JSON.stringify({ remark }),
    remark,
    attchs: needs(),
  }
}

const titleOf = (items: OrderLine[]) =>
  items.length > 1 ? `${items[0]!.name} 等${items.length}件` : (items[0]?.name ?? '')

/**
 * Removes merchandise that was ordered again from the buyer's older unpaid orders. It stays in the cart until it is paid,
 * so the buyer may order only a part of it the next time.
 */
function leaveOlder(userid: number, items: OrderLine[], ordersn: string) {
  // Compares variants, not quantities: ordering 5 pieces now removes the whole older line, even if
  // it was for 20.
  const isAnew = ({ itemid }: OrderLine) => items.some((line) => line.itemid === itemid)
  const isOlder = (order: Order) =>
    order.userid === userid && order.optype === KIND.CUSTOM && order.ordersn !== ordersn
  for (const order of findOrders((order) => isOlder(order) && awaitsPayer(order))) {
    if (!order.items.some(isAnew)) continue
    keepOthers(order, isAnew)
    // Must come after keepOthers(), because the title is made from the lines that remain.
    changeOrder(order, { title: titleOf(order.items) })
  }
}

area({
  '/market/custom/dospu': ({ body }) => {
    const tags = Array.isArray(body.tagids) ? body.tagids.map(text) : []
    const found = search(text(body.query).trim()).filter(
      ({ tagid }) => !tags.length || tags.includes(tagid),
    )
    return { list: page(found, body).map(rowOf) }
  },

  '/market/custom/dosku': ({ body }) => {
    const found = products.find(({ id }) => id === number(body.spuid))
    const { spu, attrs, skus } = found ?? refuseAccess('商品不存在或已下架')
    return { spu, attrs, skus }
  },

  '/market/custom/build': (call) => {
    // A line that is refused ends the request here, before an order is built.
    const items = rowsOf(call.body.items).map(lineOf)
    const answer = buildOrder(call, {
      optype: KIND.CUSTOM,
      usage: USAGE.CUSTOM,
      title: titleOf(items),
      items,
      address: chosenAddress(call),
    })
    // Needs the number of the new order, which would otherwise lose its own lines. If buildOrder()
    // refuses, the older orders stay as they were.
    leaveOlder(call.me.id, items, answer.ordersn)
    return answer
  },
})
