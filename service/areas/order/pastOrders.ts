import { PAID } from '@/areas/order/orderRecord'
import { dateStr, HOUR } from '@/libs/core/dates'
import type { Call } from '../../core/area'
import { seconds } from '../../core/clock'
import { db } from '../../core/db'
import { buildOrder, changeOrder, findOrder, newOrderId, type Order } from './orders'

/** For sample data: somebody has ordered something, and paid for it, so many hours ago. */
export function paidBefore(
  userid: number,
  purchase: Parameters<typeof buildOrder>[1],
  hoursAgo: number,
): Order {
  const id = newOrderId()
  const me = db.users.find((user) => user.id === userid)
  const call = { me, body: { paytype: 1, channel: 'alipay' } } as unknown as Call
  buildOrder(call, { ...purchase, id })
  const stime = Math.round(seconds() - hoursAgo * HOUR)
  const time = dateStr(stime, 'Y-m-d h:i:s')
  const order = findOrder(id)!
  changeOrder(order, { status: PAID, stime, addtime: time, paytime: time })
  return order
}
