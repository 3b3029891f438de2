import { addMoney, timesMoney } from '@/libs/core'

/** One of several variants that can be bought in the same order. */
export interface Variant {
  id: number
  name: string
  icon: string
  memo?: string
  price: number
  /** Pieces in stock, and the text that shows them. The text is missing if the stock is unlimited. */
  store: number
  xstore?: number | string
  /** Purchase limit per user, including earlier orders; 0 for none. */
  maxbuy: number
}

/** Number of chosen pieces by variant id. */
export type GoodsChoice = Record<number, number>

/** Returns the reason why a user can't buy this many pieces. `bought` is the number from earlier orders. */
export function limitObstacle(
  { store, maxbuy }: Pick<Variant, 'store' | 'maxbuy'>,
  wanted: number,
  bought = 0,
): string | undefined {
  if (wanted > store) return '商品库存不足,无法增加了哟!'
  if (maxbuy > 0 && wanted > maxbuy - bought) return '已达限购上限,不允许购买更多了哟!'
  return undefined
}

/** Returns the chosen variants with the total at current prices. */
export function chosenGoods<Goods extends Variant>(
  variants: readonly Goods[],
  choice: GoodsChoice,
) {
  const items = variants
    .map((goods) => ({ goods, nums: choice[goods.id] ?? 0 }))
    .filter(({ nums }) => nums > 0)
  return {
    items,
    total: items.reduce((sum, { nums }) => sum + nums, 0),
    amount: addMoney(...items.map(({ goods, nums }) => timesMoney(goods.price, nums))),
  }
}
