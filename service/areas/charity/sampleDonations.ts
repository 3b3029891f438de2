/*
 * Builds the sample list of donations from three sources: paid charity orders, proofs for star 1,
 * and proofs for the stars in a second table. Both groups of proofs draw project, content and
 * picture from one gift table, which starts again when it runs out. The orders are converted
 * first, because their number decides how many proofs for star 1 are added.
 */
import { REFUSED, VERIFIED, WAITING } from '@/areas/charity/donationRecord'
import { isPaid, KIND } from '@/areas/order/orderRecord'
import { daysBack } from '../../core/clock'
import { art, idOf } from '../../core/db'
import { ordersOfKind } from '../order/orders'
import { projectOf } from './catalogue'
import { giftTo, toDonation, type Donation, type Gift } from './gifts'

/** Donations of the sample users. */

const [LINXIA, ZHOUYU, SHEN, JIANG, XU] = [1, 2, 3, 4, 5]

/** Sample donations to projects: an amount in yuan, or a description of goods. */
const GIFTS: readonly [project: number, given: number | string, emoji: string, desc: string][] = [
  [8, 100, 'books', '给图书角添了十册新书，借书证上写着爱豆的名字。'],
  [2, '猫粮20KG', 'cat-face', '周末送到救助站，小猫们吃得很香。'],
  [4, 200, 'deciduous-tree', '二十棵梭梭，春天去看它们。'],
  [10, 66, 'steaming-bowl', '十一份热乎午餐。'],
  [3, '旧毛毯12条', 'dog-face', '洗净晒干了才寄出的。'],
  [1, 50, 'red-heart', '愿手术顺利。'],
  [6, 120, 'pot-of-food', '陪爷爷奶奶吃了顿热饭。'],
  [11, '书包8个', 'backpack', '每个书包里放了一张手写卡片。'],
]

const FANS = ['小满', '林夏应援站', '阿柚', '北北', '林夏的小行星', '青提', '小林同学']

/** Returns a donation made elsewhere. It is verified unless `more` has another status. */
function proof(
  nickname: string,
  starid: number,
  daysAgo: number,
  [projectid, given, emoji, desc]: (typeof GIFTS)[number],
  more: Partial<Gift> = {},
): Donation {
  // The type of `given` decides the kind of gift: 100 becomes amount 100 without goods, while
  // '书包8个' becomes the goods with amount 0.
  const isMoney = typeof given === 'number'
  // The order of the fields matters: `more` is spread last, so a status in it replaces one that
  // was set before.
  return toDonation({
    ...giftTo(projectOf(projectid)),
    userid: idOf(nickname),
    starid,
    desc,
    addtime: daysBack(daysAgo, projectid + daysAgo),
    goods: isMoney ? '' : given,
    amount: isMoney ? given : 0,
    thumbs: [art(emoji, '600x400'), art('love-letter', '400x560')],
    ...more,
  })
}

/** Donations for other stars: their number, and the days between them. */
const OTHERS: readonly [nickname: string, starid: number, times: number, apart: number][] = [
  ['周屿的岛', ZHOUYU, 14, 9],
  ['青提', SHEN, 9, 4],
  ['阿海', JIANG, 7, 11],
  ['小林同学', XU, 5, 6],
  ['阿海', 7, 4, 21],
  ['北北', 8, 3, 8],
  ['青提', 9, 2, 15],
  ['周屿的岛', 10, 1, 40],
]

/**
 * Wraps around the table of eight gifts, so index 9 gives entry 1, the cat food. The index must be
 * a whole number and not negative, or the lookup finds nothing.
 */
const giftAt = (index: number) => GIFTS[index % GIFTS.length]!

export function sampleDonations(): Donation[] {
  const ordered = ordersOfKind(KIND.CHARITY)
    .filter(isPaid)
    .map((order) =>
      toDonation({
        ...giftTo(projectOf(order.refid)),
        userid: order.userid,
        starid: order.starid,
        orders: [order],
        addtime: order.stime,
      }),
    )
  // Fills up to 45 together with the orders: 5 orders leave 40 proofs. With more than 45 orders
  // the length is negative, and Array.from returns an empty list. Only the first four proofs use
  // the listed statuses; from index 4 on the lookup is undefined, so they are verified.
  const forLinxia = Array.from({ length: 45 - ordered.length }, (_, index) =>
    proof(FANS[index % FANS.length]!, LINXIA, 1 + index * 2.3, giftAt(index), {
      status: [WAITING, VERIFIED, VERIFIED, REFUSED][index] ?? VERIFIED,
    }),
  )
  // The star's number shifts the start in the gift table, so that neighbouring stars don't begin
  // with the same gift. Star 2 starts at entry 0 and star 7 at entry 5. A star number below 2
  // would make the first index negative.
  const forOthers = OTHERS.flatMap(([nickname, starid, times, apart]) =>
    Array.from({ length: times }, (_, index) =>
      proof(nickname, starid, 2 + index * apart, giftAt(index + starid - 2)),
    ),
  )
  return [...ordered, ...forLinxia, ...forOthers].sort((one, other) => other.addtime - one.addtime)
}
