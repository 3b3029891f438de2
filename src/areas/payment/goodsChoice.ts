import { addMoney, timesMoney } from '@/libs/core'

/** One of the things that can be bought together. */
export interface Variant {
  id: number
  name: string
  icon: string
  memo?: string
  price: number
  /** What is left, and how the screen writes it; not at all where there is always more. */
  store: number
  xstore?: number | string
  /** The most that one person may buy in all; 0 for no limit. */
  maxbuy: number
}

/** How many pieces of each variant are wanted, by its id. */
export type GoodsChoice = Record<number, number>

/** Why so many pieces of a variant can't be had, given how many the person has bought before. */
export function limitObstacle(
  { store, maxbuy }: Pick<Variant, 'store' | 'maxbuy'>,
  wanted: number,
  bought = 0,
): string | undefined {
  if (wanted > store) return '商品库存不足,无法增加了哟!'
  if (maxbuy > 0 && wanted > maxbuy - bought) return '已达限购上限,不允许购买更多了哟!'
  return undefined
}

/** What was chosen, at the prices of the variants as they are now. */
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
