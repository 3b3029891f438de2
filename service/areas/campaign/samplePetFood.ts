/*
 * Adds sample pet food donations to the orders. Pet orders that exist already are relabelled with
 * a small food note, then each row of the table becomes a paid order of its own. foodOrder
 * describes a donation, and paidBefore records it with a date in the past.
 */
import { KIND } from '@/areas/order/orderRecord'
import { idOf } from '../../core/db'
import { changeOrder, ordersOfKind } from '../order/orders'
import { paidBefore } from '../order/pastOrders'
import { foodOrder } from './foodOrders'

/** Sample donations of pet food: 98 kg in total. */

const [LINXIA, ZHOUYU, SHEN, JIANG, XU] = [1, 2, 3, 4, 5]
/**
 * Strings here, while samplePets numbers the same two species.
 */
const [CATS, DOGS] = ['1', '2']
const [SHORT, MIDDLE, LONG] = ['1', '2', '3']

const GIFTS = [
  ['林夏应援站', LINXIA, DOGS, LONG],
  ['林夏应援站', LINXIA, CATS, LONG],
  ['阿柚', LINXIA, DOGS, MIDDLE],
  ['周屿的岛', ZHOUYU, DOGS, LONG],
  ['北北', LINXIA, CATS, MIDDLE],
  ['青提', SHEN, CATS, LONG],
  ['林夏的小行星', LINXIA, DOGS, SHORT],
  ['周屿的岛', ZHOUYU, CATS, LONG],
  ['林夏应援站', LINXIA, DOGS, LONG],
  ['阿海', JIANG, DOGS, MIDDLE],
  ['阿柚', LINXIA, DOGS, LONG],
  ['小林同学', XU, CATS, MIDDLE],
  ['青提', SHEN, DOGS, LONG],
  ['周屿的岛', ZHOUYU, DOGS, LONG],
  ['青提', LINXIA, CATS, MIDDLE],
  ['阿海', JIANG, CATS, LONG],
  ['北北', LINXIA, DOGS, MIDDLE],
  ['小林同学', XU, DOGS, SHORT],
  ['林夏的小行星', LINXIA, CATS, SHORT],
  ['小林同学', XU, CATS, SHORT],
] as const

export function samplePetFood() {
  // The existing sample orders count as pet food of this campaign, too.
  for (const order of ordersOfKind(KIND.PETS)) {
    // The built order serves just for its note; no other field is handed to changeOrder.
    changeOrder(order, { note: foodOrder({ ftype: CATS, days: SHORT }, LINXIA).note })
  }
  GIFTS.forEach(([nickname, starid, ftype, days], index) => {
    // Index 0 lies 3 hours back and each later row 9 hours more, so the twentieth is 3 + 19 * 9 =
    // 174 hours old.
    paidBefore(idOf(nickname), foodOrder({ ftype, days }, starid), 3 + index * 9)
  })
}
