/*
 * Turns requested placements into an order and keeps the booked days in step with it. A build
 * reserves days and sets prices line by line under a new order id, passes the lines to buildOrder
 * and then takes repeated placements out of the buyer's older unpaid orders. In between, a day can
 * have both orders as holders, so a failed build can drop its own claim and leave the older order
 * intact.
 */
import { KIND, MOST_REMARK } from '@/areas/order/orderRecord'
import type { OrderLine } from '@/areas/order/orderRecord'
import { daysOf } from '@/areas/resource/booking'
import { USAGE } from '@/state/squareRecord'
import { area, number, rowsOf, text, typedText, type Body } from '../../core/area'
import { nextId, type UserRecord } from '../../core/db'
import {
  awaitsPayer,
  buildOrder,
  changeOrder,
  findOrder,
  keepOthers,
  newOrderId,
  onOrders,
  type Order,
} from '../order/orders'
import { placementNeeds } from './placementNeeds'
import {
  bookableDays,
  holdersOf,
  priceEntry,
  releaseDays,
  resourceOf,
  takeDays,
  unitPrice,
} from './resources'

/** Orders of support placements. */

const release = ({ id }: Order) => releaseDays(id)
// Days are checked again before payment, and bookableDays refuses by throwing, so its result is
// discarded.
onOrders(KIND.RESOURCE, {
  requirePayable: ({ items }) =>
    items.forEach(({ itemid, reserve = '', nums }) => void bookableDays(itemid, reserve, nums)),
  closed: release,
  refunded: release,
})

/** Whether an order may give up its days: a new order takes them over from an unpaid one of the same buyer. */
const canGo = (userid?: number) => (orderid: number) => {
  // A holder without a known order can't give way, so its days stay booked.
  const order = findOrder(orderid)
  return !!order && order.userid === userid && awaitsPayer(order)
}

/** Whether a day is booked, except by the user's own unpaid orders. */
export const isTaken = (id: number, day: number, userid?: number) =>
  !holdersOf(id, [day]).every(canGo(userid))

/**
 * Drops empty parts, zeros and text: "12,,x,7" gives 12 and 7.
 */
const ids = (value: unknown) => text(value).split(',').map(Number).filter(Boolean)

/** Creates an order line with the service's own price, and reserves its days. */
function orderLine(entry: Body, user: UserRecord, orderid: number): OrderLine {
  const { id: itemid, title, ads, type } = resourceOf(number(entry.id))
  const nums = number(entry.nums)
  const reserve = text(entry.reserve)
  // The price below is based on the days returned here, not on anything the request claims.
  const days = takeDays(itemid, reserve, nums, orderid, canGo(user.id))
  const amount = priceEntry(itemid, days, nums, user)
  return {
    id: nextId('orderLine'),
    itemid,
    name: title,
    ads,
    nums,
    amount,
    reserve,
    desc: JSON.stringify({ reserve }),
    remark: typedText(entry.remark, MOST_REMARK, `「${title}」的备注`),
    attchs: placementNeeds(type),
  }
}

const titleOf = (items: OrderLine[]) =>
  items.length > 1 ? `${items[0]!.name} 等${items.length}个资源` : items[0]?.name

/** Removes placements that were ordered again from the buyer's older unpaid orders. These keep their other lines. */
function leaveOlder(items: OrderLine[], orderid: number) {
  for (const { itemid, reserve = '' } of items) {
    const days = daysOf(reserve)
    const isAnew = (line: OrderLine) =>
      line.itemid === itemid && daysOf(line.reserve ?? '').some((day) => days.includes(day))
    // An order that holds several of the days comes up once in the set.
    for (const holder of new Set(holdersOf(itemid, days))) {
      const order = holder !== orderid && findOrder(holder)
      if (!order) continue
      // Must come first, because the new title and the release both use the lines that are left.
      keepOthers(order, isAnew)
      changeOrder(order, { title: titleOf(order.items) })
      releaseDays(order.id, order.items)
    }
  }
}

area({
  '/resource/order/prices': ({ user, body }) => ({
    prices: Object.fromEntries(ids(body.resourceids).map((id) => [id, unitPrice(id, user)])),
  }),

  '/resource/getitemsbyids': ({ body }) => ({
    maper: Object.fromEntries(ids(body.ids).map((id) => [id, resourceOf(id)])),
  }),

  '/resource/order/build': (call) => {
    const { items: entries } = call.body
    // Needed before the lines exist, since their days are reserved under it.
    const id = newOrderId()
    try {
      const items = rowsOf(entries).map((entry) => orderLine(entry, call.me, id))
      const answer = buildOrder(call, {
        id,
        optype: KIND.RESOURCE,
        title: titleOf(items) ?? '',
        usage: USAGE.RESOURCE,
        items,
        funds: true,
      })
      // Runs only after buildOrder has accepted the order, so a refusal leaves older orders
      // unchanged.
      leaveOlder(items, id)
      return answer
    } catch (refusal) {
      // If the second of two placements is refused, this frees the days already taken for the
      // first.
      releaseDays(id)
      throw refusal
    }
  },
})
