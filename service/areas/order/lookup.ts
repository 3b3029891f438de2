import { isPaid, orderSum } from '@/areas/order/orderRecord'
import type { FoundOrder } from '@/areas/order/orderService'
import { area, refuse, text } from '../../core/area'
import { db } from '../../core/db'
import { platformName } from '../account/outside'
import { findOrders } from './orders'

area({
  /** Returns the buyer of an order to anybody who has the exact order number, with only these few fields. */
  '/user/order/user': ({ body }): { user: FoundOrder } => {
    const ordersn = text(body.ordersn).trim()
    const [order] = findOrders((row) => row.ordersn === ordersn && isPaid(row))
    const buyer = db.users.find(({ id }) => id === order?.userid)
    if (!order || !buyer) refuse('没有找到该订单，请核对订单号')
    const link = buyer.links.map(({ platform }) => ({ pf: platformName(platform) }))
    const { id, stime: addtime, title } = order
    return {
      user: { id, user: { nick: buyer.nickname }, link, addtime, amount: orderSum(order), title },
    }
  },
})
