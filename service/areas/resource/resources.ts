import type { OrderLine } from '@/areas/order/orderRecord'
import { bookingObstacle, daysOf } from '@/areas/resource/booking'
import { FIXED_PRICE, type ResourceRecord } from '@/areas/resource/resourceRecord'
import { dateStr } from '@/libs/core/dates'
import { timesMoney } from '@/libs/core/money'
import { refuse } from '../../core/area'
import { seconds } from '../../core/clock'
import { records, type UserRecord } from '../../core/db'
import { addToPriceDesk } from '../../core/prices'
import { isCertified } from '../station/stations'
import { samplePlacements } from './placements'

/** Support placements with their prices and booked days. */

export interface Resource extends ResourceRecord {
  /** Staff have removed it from the shop, so it can't be ordered any more. */
  withdrawn?: boolean
}

export const resources = records(() => ({
  list: samplePlacements() as Resource[],
  /** Days reserved by orders, for placements that only one buyer can have per day. */
  taken: [] as { resourceid: number; day: number; orderid: number }[],
}))

addToPriceDesk(
  () => resources.list,
  ({ title }) => title,
)

export const resourceOf = (id: number) =>
  resources.list.find((row) => row.id === id) ?? refuse('该资源不存在')

/** Price in yuan per unit and day for this user, or -1 if the placement can't be ordered. */
export function unitPrice(id: number, user?: UserRecord): number {
  const resource = resources.list.find((row) => row.id === id)
  if (!resource || resource.withdrawn || resource.optype !== FIXED_PRICE) return -1
  return user && isCertified(user.id) ? resource.hzprice : resource.price
}

/** Total price for this user, or -1 if the placement can't be ordered. */
export function priceEntry(id: number, days: number, nums: number, user?: UserRecord): number {
  const price = unitPrice(id, user)
  return price < 0 ? -1 : timesMoney(price, days * nums)
}

/** Returns the days of a span such as 2020/05/01~2020/05/03, or refuses a span that can't be booked. */
export function bookableDays(id: number, span: string, nums: number): number[] {
  const resource = resourceOf(id)
  if (unitPrice(id) < 0) refuse(`「${resource.title}」已下架`)
  const obstacle = bookingObstacle({ reserve: span, nums }, resource)
  if (obstacle) refuse(obstacle)
  const days = daysOf(span)
  if (days[0]! <= Number(dateStr(seconds(), 'Ymd'))) refuse('投放时间已过')
  return days
}

/** Ids of the orders that have reserved any of these days. */
export const holdersOf = (id: number, days: number[]) =>
  resources.taken
    .filter(({ resourceid, day }) => resourceid === id && days.includes(day))
    .map(({ orderid }) => orderid)

/**
 * Reserves the days of a span for an order and returns their number. Refuses days that another order has reserved,
 * unless `canGo` allows taking them over.
 */
export function takeDays(
  id: number,
  span: string,
  nums: number,
  orderid: number,
  canGo: (holder: number) => boolean = () => false,
): number {
  const { iscdate, title } = resourceOf(id)
  const days = bookableDays(id, span, nums)
  if (!iscdate) return days.length
  if (!holdersOf(id, days).every(canGo)) refuse(`「${title}」在所选时间已被预订，请重新选择日期`)
  resources.taken.push(...days.map((day) => ({ resourceid: id, day, orderid })))
  return days.length
}

/** Releases the days of an order, except those of the lines in `left`. */
export function releaseDays(orderid: number, left: readonly OrderLine[] = []) {
  resources.taken = resources.taken.filter(
    ({ orderid: holder, resourceid, day }) =>
      holder !== orderid ||
      left.some(
        ({ itemid, reserve = '' }) => itemid === resourceid && daysOf(reserve).includes(day),
      ),
  )
}
