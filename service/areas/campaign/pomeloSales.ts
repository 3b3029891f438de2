/*
 * Holds the goods and prices, and builds and reads the orders for them. `purchaseOf` writes
 * exactly one line per order, and `portionsOf`, `goodsidOf` and `weightOf` rely on that when they
 * read the first line. `purchases` selects paid orders, optionally for one star, group or user,
 * and `sumWeight` adds up their weight.
 */
import type { FarmGoods } from '@/areas/campaign/farmRecord'
import { KIND, PAID } from '@/areas/order/orderRecord'
import { timesMoney } from '@/libs/core/money'
import { refuse } from '../../core/area'
import { art } from '../../core/db'
import { ordersOfKind, type Order } from '../order/orders'

/** The pomelos on sale, and the orders for them. */

export const pomelos: readonly Omit<FarmGoods, 'ttlweight' | 'saleweight'>[] = [
  {
    goodsid: 1,
    name: '白柚',
    price: 29.9,
    weight: 5,
    desc: '清甜多汁，一份两个，约 5 斤',
    src: art('lemon'),
  },
  {
    goodsid: 2,
    name: '红柚',
    price: 36.9,
    weight: 5,
    desc: '红心蜜柚，酸甜适口，一份两个，约 5 斤',
    src: art('tangerine'),
  },
]

export const pomeloOf = (id: number) =>
  pomelos.find(({ goodsid }) => goodsid === id) ?? refuse('请选择物品信息')

/** Returns the content of an order for pomelos. `refid` is the id of the group, or 0. */
export function purchaseOf(
  goodsid: number,
  nums: number,
  place: { starid: number; refid: number },
) {
  // The price is looked up here, so callers pass just the goods and a count. Two portions of goods
  // 1 cost 59.8.
  const { name, src, price } = pomeloOf(goodsid)
  const line = { itemid: goodsid, name, ads: src, nums, amount: timesMoney(price, nums) }
  const title = `爱心助农 · ${name}`
  return { optype: KIND.POMELOS, title, items: [line], unlisted: true, ...place }
}

/**
 * Every order of this kind needs at least one line, or the readers below throw.
 */
const lineOf = ({ items }: Order) => items[0]!
export const portionsOf = (order: Order) => lineOf(order).nums
export const goodsidOf = (order: Order) => lineOf(order).itemid
export const weightOf = (order: Order) => portionsOf(order) * pomeloOf(goodsidOf(order)).weight

/** Returns the paid orders, the newest first. */
export const purchases = (wanted: Partial<Pick<Order, 'starid' | 'refid' | 'userid'>> = {}) =>
  ordersOfKind(KIND.POMELOS)
    .filter(
      (order) =>
        order.status === PAID &&
        Object.entries(wanted).every(([key, value]) => order[key as keyof typeof wanted] === value),
    )
    .sort((one, other) => other.stime - one.stime)

/**
 * Weights come from the current list: 4 portions of goods 1 weigh 20. Goods that were sold must
 * therefore stay in `pomelos`, because a single order with an unknown id would make the whole sum
 * fail.
 */
export const sumWeight = (orders: readonly Order[]) =>
  orders.reduce((sum, order) => sum + weightOf(order), 0)
