/*
 * Sends a purchase through buildOrder like any other, then uses predate to overwrite its status,
 * number, times and archive segment, all derived from one past moment so that they agree.
 */
import { PAID } from '@/areas/order/orderRecord'
import { dateStr } from '@/libs/core/dates'
import type { Call } from '../../core/area'
import { hoursBack } from '../../core/clock'
import { db } from '../../core/db'
import { orderNumber } from './orderNumber'
import { buildOrder, findOrder, newOrderId, predate, type Order } from './orders'
import { segmentOf } from './samples'

/** Creates a paid order of some hours ago, for sample data. */
export function paidBefore(
  userid: number,
  purchase: Parameters<typeof buildOrder>[1],
  hoursAgo: number,
): Order {
  const id = newOrderId()
  const me = db.users.find((user) => user.id === userid)
  const call = { me, body: { paytype: 1, channel: 'alipay' } } as unknown as Call
  buildOrder(call, { ...purchase, id })
  const stime = hoursBack(hoursAgo, id)
  // The payment falls 9 to 58 seconds after the order: id 500123 gives 9 + 23 = 32 seconds.
  const [addtime, paytime] = [stime, stime + 9 + (id % 50)].map((time) =>
    dateStr(time, 'Y-m-d h:i:s'),
  )
  const order = findOrder(id)!
  const issegs = segmentOf(stime)
  predate(order, { status: PAID, ordersn: orderNumber(stime), stime, addtime, paytime, issegs })
  return order
}
