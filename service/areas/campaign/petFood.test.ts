/*
 * Calls the food handlers directly with a made-up request and compares the totals before payment,
 * after payment and after a refund. `build` makes an unpaid order and returns its charge, `redeem`
 * pays it, and `standing` reads the results back from three handlers.
 */
import { beforeEach, expect, test } from 'vitest'
import type { FoodCampaign, FoodDonor } from '@/areas/campaign/petFoodRecord'
import type { Contributor } from '@/areas/charity/donationRecord'
import { REFUNDED } from '@/areas/order/orderRecord'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import '../charity/rankings'
import { endOrder, findOrders, redeem } from '../order/orders'
import './petFood'

// The expected totals are absolute numbers, so they hold only if each test starts from the sample
// records.
beforeEach(resetRecords)

const ZHOUYU = 2
const call = <Reply = object>(path: string, body: object = {}) => {
  const me = db.users[0]!
  return handlers[path]!({ body, me, user: me, origin: '' } as Call) as Reply
}

const build = (fields: object = {}) =>
  call<{ charge: string }>('/activity/petfood/build', {
    paytype: 6,
    channel: 'alipaygs',
    starid: ZHOUYU,
    email: 'a@b.cn',
    ftype: 1,
    days: 2,
    ...fields,
  }).charge

/** Returns the total of the campaign, and the fan's grams and points for the star. */
function standing() {
  const { weight } = call<FoodCampaign>('/activity/petfood/main')
  const { list } = call<{ list: FoodDonor[] }>('/activity/petfood/urank', { starid: ZHOUYU })
  const { users } = call<{ users: Contributor[] }>('/benefit/gysite/douser', { starid: ZHOUYU })
  // The result is undefined, not 0, while the fan has no row in a list.
  const own = <Row extends { user: { nick: string } }>(rows: Row[]) =>
    rows.find(({ user }) => user.nick === '小满')
  return [weight, own(list)?.ttlFoods, own(users)?.score]
}

test('food counts with the promised points from payment to refund', () => {
  // The sent amount must have no effect: the order below still costs the 48 of type 1, days 2.
  const charge = build({ amount: 0.01 })
  expect(standing()).toEqual([98_000, undefined, undefined])
  redeem(charge)
  // The sample orders give 98000 grams, and the 2000 of this order come on top.
  expect(standing()).toEqual([100_000, 2000, 115])
  const [order] = findOrders(({ title }) => title === '毛孩子的一餐')
  expect(order!.amount).toBe(48)
  endOrder(order!, REFUNDED)
  expect(standing()).toEqual([98_000, undefined, undefined])
})

test.each([
  [{ ftype: 3 }, '请选择要捐赠的口粮'],
  [{ starid: 0 }, '请选择关联明星'],
  [{ email: ' ' }, '请填写邮箱地址'],
])('food with %j is refused', (fields, says) => {
  expect(() => build(fields)).toThrow(says)
})
