/*
 * Creates sample pomelo purchases, first single ones and then those of three groups, and returns
 * the groups with the offered weights. Purchases go straight into the orders, while groups and
 * weights are left to the caller. The weights come last because one is derived from what was sold.
 */
import { HOUR } from '@/libs/core/dates'
import { seconds } from '../../core/clock'
import { idOf, nextId } from '../../core/db'
import { paidBefore } from '../order/pastOrders'
import { goodsidOf, purchaseOf, purchases, sumWeight } from './pomeloSales'
import type { StoredGroup } from './pomelos'

/** Sample purchases of pomelos, alone and in groups. */

const [LINXIA, ZHOUYU, SHEN, JIANG, XU] = [1, 2, 3, 4, 5]

function buy(nickname: string, nums: number, hoursAgo: number, starid: number, refid = 0) {
  // The parity of the count picks the goods: 7 portions are goods 1, 18 portions are goods 2.
  const goodsid = nums % 2 ? 1 : 2
  const purchase = purchaseOf(goodsid, nums, { starid, refid })
  paidBefore(idOf(nickname), purchase, hoursAgo)
}

/** Creates a group and its purchases, with an hour between them. */
function group(nickname: string, tree: number, hoursAgo: number, bought: [string, number][]) {
  const id = nextId('farmGroup', 801)
  // The purchases carry the group's id as refid. In a group begun 20 hours ago, three buyers
  // follow 19, 18 and 17 hours ago, so hoursAgo must exceed the number of buyers.
  bought.forEach(([buyer, nums], index) => buy(buyer, nums, hoursAgo - index - 1, LINXIA, id))
  const start = seconds() - hoursAgo * HOUR
  return { id, userid: idOf(nickname), starid: LINXIA, tree, start }
}

const LOOSE = ['小满', '林夏应援站', '阿柚', '北北', '林夏的小行星', '青提']

export function samplePomelos() {
  // Cycles through six buyers and through 1, 2 and 3 portions, from 5 to 5 + 24 * 7 = 173 hours
  // ago.
  for (let index = 0; index < 25; index++) {
    buy(LOOSE[index % LOOSE.length]!, 1 + (index % 3), 5 + index * 7, LINXIA)
  }
  buy('周屿的岛', 18, 30, ZHOUYU)
  buy('青提', 12, 41, SHEN)
  buy('阿海', 7, 52, JIANG)
  buy('小林同学', 3, 64, XU)
  const groups: StoredGroup[] = [
    group('阿柚', 2, 20, [
      ['阿柚', 6],
      ['北北', 4],
      ['林夏的小行星', 2],
    ]),
    group('林夏应援站', 2, 90, [
      ['林夏应援站', 12],
      ['小满', 4],
      ['青提', 4],
    ]),
    group('北北', 3, 130, [
      ['北北', 8],
      ['阿柚', 5],
    ]),
  ]
  const soldOf = (id: number) => sumWeight(purchases().filter((order) => goodsidOf(order) === id))
  /** Offered weight by the id of the goods. Twelve portions of the second kind are left. */
  const offered: Record<number, number> = { 1: 20_000, 2: soldOf(2) + 60 }
  return { groups, offered }
}
