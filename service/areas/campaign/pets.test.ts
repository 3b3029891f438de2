/*
 * Plays two fans who compete for the same pet, and checks prices and refusals. Orders are built
 * through the handlers and paid with `redeem`, which returns false if the pet no longer accepts
 * payments. The status is read back through the pet's detail, as a client would see it.
 */
import { beforeEach, expect, test } from 'vitest'
import { ADOPT, SPONSOR, type Pet, type PetDonation } from '@/areas/campaign/petRecord'
import { PAID, REFUNDED } from '@/areas/order/orderRecord'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import { endOrder, findOrders, redeem } from '../order/orders'
import './pets'

beforeEach(resetRecords)

/**
 * These are positions in `db.users`, not user ids.
 */
const [FAN, FRIEND] = [0, 1]
const call = <Reply = object>(who: number, path: string, body: object = {}) => {
  const me = db.users[who]!
  const sent = { body, me, user: me, origin: '' } as Call
  return handlers[`/activity/gongyi/pets/${path}`]!(sent) as Reply
}

const order = (who: number, fields: object) =>
  call<{ charge: string }>(who, 'build', {
    paytype: 6,
    channel: 'alipaygs',
    petid: 1,
    starid: 1,
    remark: '13800000001',
    ...fields,
  }).charge
const status = () => call<{ pet: Pet }>(FAN, 'detail', { id: 1 }).pet.status

test('a pet with a paid deposit accepts no other payments until the deposit is refunded', () => {
  // Both orders are built while the pet is still open, so the later refusals come from the check
  // at payment, not from the one in `build`.
  const [sponsor, rival] = [
    order(FRIEND, { ostype: SPONSOR, items: { 0: { nums: 1 } } }),
    order(FRIEND, { ostype: ADOPT }),
  ]
  redeem(order(FAN, { ostype: ADOPT }))
  expect(status()).toBe(1)
  expect([redeem(sponsor), redeem(rival)]).toEqual([false, false])
  expect(() => order(FRIEND, { ostype: ADOPT })).toThrow('已被领养')
  // The rival's unpaid adoption has the same title, so the status is needed to find the paid
  // order.
  const [paid] = findOrders(({ title, status: is }) => title === '领养 · 橘子' && is === PAID)
  endOrder(paid!, REFUNDED)
  expect(status()).toBe(0)
  expect(redeem(order(FRIEND, { ostype: ADOPT }))).toBe(true)
})

test('the service sets the price of food, and a gift is listed after payment', () => {
  const gifts = () => call<{ list: PetDonation[] }>(FAN, 'donation', { petid: 1 }).list
  // The price and the amount sent here must be ignored. The 61 expected below is three of the
  // first food and two of the second at the service's prices.
  const items = { 0: { nums: 3, price: 0.01 }, 1: { nums: 2 } }
  const charge = order(FAN, { ostype: SPONSOR, amount: 0.01, items })
  expect(gifts()).toEqual([])
  redeem(charge)
  expect(gifts()).toMatchObject([{ user: { nick: '小满' }, amount: 61 }])
})

test.each([
  [
    'an order without food',
    { ostype: SPONSOR, items: { 0: { nums: 0 }, 1: { nums: -2 } } },
    '请添加物品',
  ],
  ['an order without a star', { ostype: ADOPT, starid: 0 }, '请选择明星'],
  ['an adoption without contact data', { ostype: ADOPT, remark: ' ' }, '请留下您的联系方式哟!'],
])('%s is refused', (_, fields, says) => {
  // Counts of 0 and -2 both drop out of the selection, which leaves an order without lines.
  expect(() => order(FAN, fields)).toThrow(says)
})
