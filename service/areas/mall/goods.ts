import type { MallDetail, MallVariant } from '@/areas/mall/mallRecord'
import { isStillPaid, KIND } from '@/areas/order/orderRecord'
import { addMoney, timesMoney } from '@/libs/core/money'
import { refuse } from '../../core/area'
import { art, records } from '../../core/db'
import { addToPriceDesk } from '../../core/prices'
import { ordersOfKind } from '../order/orders'

/** Goods of the official mall. Stock and sales are derived from the paid orders. */

type StoredVariant = Omit<MallVariant, 'store' | 'xstore'> & {
  /** Initial stock. */
  quantity: number
}

export interface StoredGoods extends Pick<
  MallDetail,
  'id' | 'name' | 'ads' | 'desc' | 'thumbs' | 'postage' | 'remtepostage' | 'remarks' | 'shopid'
> {
  tagid: number
  /** Width and height of the picture. */
  size: [number, number]
  link: string
  /** Pieces of the first variant that sample fans bought before. */
  earlier: number
  variants: StoredVariant[]
}

export const tags = [
  { id: 1, name: '应援物' },
  { id: 2, name: '玩偶' },
  { id: 3, name: '文具' },
  { id: 4, name: '服饰' },
  { id: 5, name: '专辑' },
]

const variant = (
  id: number,
  name: string,
  emoji: string,
  price: number,
  quantity: number,
  more: Partial<StoredVariant> = {},
): StoredVariant => ({ id, name, ads: art(emoji), price, quantity, maxbuy: 0, memo: '', ...more })

type Sample = Pick<StoredGoods, 'id' | 'name' | 'shopid' | 'tagid' | 'variants' | 'desc'> &
  Partial<StoredGoods> & { emoji: string }

const goods = ({ emoji, size = [400, 400], ...more }: Sample): StoredGoods => ({
  ads: art(emoji, size.join('x')),
  size,
  thumbs: [],
  postage: 6,
  remtepostage: 15,
  remarks: [],
  link: '',
  earlier: 0,
  ...more,
})

const sampleGoods = () => [
  goods({
    id: 1,
    name: '向日葵徽章',
    emoji: 'sunflower',
    shopid: 1,
    tagid: 1,
    desc: '<p>珐琅工艺，背面是蝴蝶扣。</p><p>单枚直径 3 厘米。</p>',
    thumbs: [art('sunflower', '640x426'), art('bouquet', '640x426')],
    variants: [
      variant(101, '向日葵', 'sunflower', 9.9, 200, { memo: '单枚装' }),
      variant(102, '小太阳', 'sun-with-face', 5, 200),
      variant(103, '限定星星', 'glowing-star', 12, 30, { maxbuy: 2, memo: '生日限定' }),
      variant(104, '绝版月亮', 'crescent-moon', 15, 5),
    ],
  }),
  goods({
    id: 2,
    name: '应援色针织围巾',
    emoji: 'scarf',
    earlier: 46,
    size: [400, 520],
    shopid: 1,
    tagid: 4,
    desc: '<p>加厚腈纶，长 180 厘米。</p>',
    remarks: [
      { name: '尺码', isempty: 0 },
      { name: '想绣的字', isempty: 1 },
    ],
    variants: [variant(201, '向日葵黄', 'scarf', 69, 80)],
  }),
  goods({
    id: 3,
    name: '星河手账本',
    emoji: 'notebook',
    earlier: 218,
    size: [400, 460],
    shopid: 2,
    tagid: 3,
    desc: '<p>A5 方格内页，160 页，可以平摊。</p>',
    postage: 0,
    remtepostage: 0,
    variants: [
      variant(301, '蓝色', 'blue-book', 32, 60),
      variant(302, '橙色', 'orange-book', 32, 60),
    ],
  }),
  goods({
    id: 4,
    name: '巡演纪念小熊',
    emoji: 'teddy-bear',
    earlier: 300,
    size: [400, 480],
    shopid: 3,
    tagid: 2,
    desc: '<p>高 20 厘米，可坐。</p>',
    variants: [variant(401, '巡演款', 'teddy-bear', 88, 0)],
  }),
  goods({
    id: 5,
    name: '新专辑预约',
    emoji: 'optical-disk',
    shopid: 2,
    tagid: 5,
    desc: '',
    link: '/pages/index/article',
    variants: [variant(501, '普通版', 'optical-disk', 59, 500)],
  }),
  goods({
    id: 9,
    name: '官方应援灯',
    emoji: 'light-bulb',
    earlier: 1204,
    size: [400, 440],
    shopid: 1,
    tagid: 1,
    desc: '<p>三档亮度，续航 8 小时，演唱会现场可以连动。</p>',
    remarks: [{ name: '刻字', isempty: 0 }],
    variants: [variant(9, '官方应援灯', 'light-bulb', 129, 300)],
  }),
  ...(
    [
      ['帆布袋', 'shopping-bags', 39, 4],
      ['马克杯', 'teacup-without-handle', 45, 3],
      ['贴纸包', 'sparkles', 12.5, 3],
      ['钥匙扣', 'key', 19, 1],
      ['折扇', 'folding-hand-fan', 25, 1],
      ['雨伞', 'umbrella', 59, 4],
      ['小猫挂件', 'cat-face', 28, 2],
      ['小熊挂件', 'bear', 28, 2],
      ['明信片', 'love-letter', 15, 3],
      ['棒球帽', 'billed-cap', 55, 4],
      ['丝带发夹', 'ribbon', 16, 4],
      ['纪念票夹', 'admission-tickets', 35, 3],
    ] as const
  ).map(([name, emoji, price, tagid], index) =>
    goods({
      id: 21 + index,
      name: `星河${name}`,
      emoji,
      size: [400, 400 + ((index * 70) % 200)],
      shopid: (index % 3) + 1,
      tagid,
      desc: `<p>${name}，官方授权。</p>`,
      earlier: 17 + ((index * 37) % 260),
      variants: [variant(2100 + index, name, emoji, price, 100)],
    }),
  ),
]

export const mall = records(() => ({ goods: sampleGoods() }))
addToPriceDesk(
  () => mall.goods.flatMap(({ variants }) => variants),
  ({ name }) => name,
)

export const goodsOf = (id: number): StoredGoods =>
  mall.goods.find((row) => row.id === id) ?? refuse('商品不存在或已下架')

export const goodsOfShop = (shop: number) => mall.goods.filter(({ shopid }) => shopid === shop)

/** Order lines that sold these goods, to everybody or to one user. */
const linesOf = ({ id }: StoredGoods, userid?: number) =>
  ordersOfKind(KIND.MALL)
    .filter((order) => isStillPaid(order) && (userid === undefined || order.userid === userid))
    .flatMap(({ items }) => items)
    .filter(({ yyaid }) => yyaid === id)

/** Number of pieces sold, by variant id. */
export function soldOf(row: StoredGoods, userid?: number): Record<number, number> {
  const sold: Record<number, number> = {}
  for (const { itemid, nums } of linesOf(row, userid)) sold[itemid] = (sold[itemid] ?? 0) + nums
  return sold
}

export const storeOf = ({ id, quantity }: StoredVariant, sold: Record<number, number>) =>
  Math.max(quantity - (sold[id] ?? 0), 0)

export function salesOf(row: StoredGoods) {
  const lines = linesOf(row)
  return {
    sales: lines.reduce((sum, { nums }) => sum + nums, row.earlier),
    amount: addMoney(
      timesMoney(row.variants[0]!.price, row.earlier),
      ...lines.map(({ amount }) => amount),
    ),
  }
}
