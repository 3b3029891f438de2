/*
 * Drives the charity handlers through the shared handler table and compares rankings, fan lists
 * and project sums after donations. Some tests put donations straight into the records with
 * `recordDonation`; others build an order, which becomes a donation only when its charge is
 * redeemed. The imports without names are needed for their side effect: loading those modules
 * registers the handlers that `call` and `gives` look up. Clock and records are reset before each
 * test, so the tests don't depend on their order.
 */
import { beforeEach, expect, test } from 'vitest'
import type { Contributor, ProjectStar, RankedStar } from '@/areas/charity/donationRecord'
import { REFUNDED } from '@/areas/order/orderRecord'
import { dateStr, DAY } from '@/libs/core/dates'
import { handlers, type Call } from '../../core/area'
import { moveClock, resetClock } from '../../core/clock'
import { db, resetRecords } from '../../core/db'
import { changeOrder, chargedOrder, redeem } from '../order/orders'
import { paidBefore } from '../order/pastOrders'
import { cards } from '../plaza/cards'
import { MARKET_PROJECT } from './catalogue'
import { recordDonation } from './donations'
import { giftTo } from './gifts'
import './orders'
import './proofs'
import './rankings'

beforeEach(() => {
  resetClock()
  resetRecords()
})

const [FAN, FRIEND] = db.users.map(({ id }) => id) as [number, number]
/** A star without donations. */
const STAR = 20
const SHELVES = MARKET_PROJECT.id

const call = <Reply>(path: string, body: object) =>
  handlers[`/benefit/gysite${path}`]!({ body } as Call) as Reply
const ranked = (rtype: number, query = '') =>
  call<{ list: RankedStar[] }>('/dorank', { rtype, query, limit: -1 }).list
const standing = (rtype = 1) => ranked(rtype).find(({ starid }) => starid === STAR)
const fans = () => call<{ users: Contributor[] }>('/douser', { starid: STAR }).users
const projectSum = () =>
  call<{ stars: ProjectStar[] }>('/postats', { projectid: SHELVES, limit: -1 }).stars.find(
    ({ starid }) => starid === STAR,
  )?.amount

const gift = { ...giftTo(MARKET_PROJECT), userid: FAN, starid: STAR }
const order = (amount: number) =>
  paidBefore(
    FAN,
    { optype: 8, title: '', items: [{ itemid: 8, name: '', ads: '', nums: 1, amount }] },
    0,
  )

test('a donation counts for star, fan and project until its refund, and as recent for a month', () => {
  const paid = order(60.5)
  recordDonation({ ...gift, orders: [paid] })
  recordDonation({ ...gift, goods: '图书 30 册' })
  // The paid order gives 60.5 points and the goods a flat 20. The sum of 80.5 is rounded down to
  // 80, while the amount has only the money.
  const sum = { score: 80, amount: 60.5, times: 2 }
  expect(standing()).toMatchObject(sum)
  expect(fans()).toMatchObject([{ userid: FAN, ...sum }])
  expect(projectSum()).toBe(60.5)

  expect(standing(2)).toMatchObject(sum)
  // The rising ranking goes back 30 days, so after 31 days both donations drop out of it but stay
  // in the overall one.
  moveClock(31 * DAY)
  expect([standing(2), standing()?.score]).toEqual([undefined, 80])

  changeOrder(paid, { status: REFUNDED })
  expect(standing()).toMatchObject({ score: 20, amount: 0, times: 1 })
  // The donated goods still count, but their amount is 0, and stars with an amount of 0 are left
  // out of a project's list.
  expect(projectSum()).toBeUndefined()
})

test('anonymous donations are ranked separately and don’t reveal the donor', () => {
  recordDonation({ ...gift, userid: FRIEND, amount: 75, anonymous: true })
  recordDonation({ ...gift, userid: FRIEND, amount: 10 })
  // Both donations are from the same fan. They are grouped by donor and anonymity, which gives two
  // rows, and the higher score comes first.
  const [unknown, friend] = fans()
  expect(unknown).toMatchObject({ score: 75, userid: -1, user: { nick: '匿名用户', avatar: '' } })
  expect(friend).toMatchObject({ score: 10, userid: FRIEND })
})

test('a search keeps the ranks of the stars', () => {
  const [found] = ranked(1, '沈')
  expect(found).toEqual(ranked(1).find(({ star }) => star === '沈星禾'))
  // Ranks are given before the search filters the list. A rank above 1 shows that the only match
  // wasn't simply renumbered.
  expect(found!.rank).toBeGreaterThan(1)
})

/**
 * Builds an order through the handler and returns its charge. `items` overrides fields of the
 * single order line, `more` overrides fields of the request.
 */
const gives = (items: object, more: object = {}) =>
  (
    handlers['/benefit/order/build']!({
      me: db.users[0],
      body: {
        channel: 'alipaygs',
        paytype: 6,
        vcardid: 0,
        starid: STAR,
        anonymous: 1,
        email: 'a@zelvo.example',
        address: { id: 401 },
        items: [{ id: SHELVES, nums: 3, ...items }],
        ...more,
      },
    } as unknown as Call) as { charge: string }
  ).charge

test('the price of an order is reduced by the card and increased by the provider’s fee', () => {
  const card = cards.held.find(({ name }) => name === '十元代金卡')!
  // The numbers fit 60 yuan for three shares: the card leaves 50, and 50.3 is 0.6 % more. Without
  // a card, 60.36 is 0.6 % more than 60.
  const charge = gives({ remark: '给孩子们' }, { vcardid: card.id, payable: 50.3 })
  expect(chargedOrder(charge)).toMatchObject({ amount: 50.3, discount: 10, remark: '给孩子们' })
  // An unpaid order isn't a donation yet, so the star has no standing until `redeem`.
  expect(standing()).toBeUndefined()
  const { ordersn, stime } = chargedOrder(charge)!
  redeem(charge)
  expect(fans()).toMatchObject([{ userid: -1, score: 60 }])
  // An order number is enough to look up the buyer. It must not be in any list, nor follow from the time.
  const told = JSON.stringify(call('/dolist', { starid: STAR }))
  expect(told).toContain('匿名用户')
  expect(told).not.toMatch(new RegExp(`${ordersn}|${FAN}|小满`))
  expect(ordersn.replace(dateStr(stime, 'Ymd'), '')).toMatch(/^\d{12}$/)
})

test('every provider has a fee, also one that the page doesn’t offer', () => {
  const ways = [
    { paytype: 6, channel: 'alipaygs' },
    { paytype: 1, channel: 'alipay' },
  ]
  const sums = ways.map((way) => chargedOrder(gives({}, way))!.amount)
  expect(sums).toEqual([60.36, 60.36])
})

// Each row has a part of the expected message, then the changes to the order line and to the
// request that cause the refusal.
test.each([
  ['该公益项目已暂停', { id: 7 }, {}],
  ['需要协商', { id: 5 }, {}],
  ['最低5份', { id: 2, nums: 4 }, {}],
  ['请填写捐赠数量', { nums: 0 }, {}],
  ['请填写捐赠数量', { nums: 1.5 }, {}],
  ['请选择关联明星', {}, { starid: 999 }],
  ['请填写邮箱地址', {}, { email: ' ' }],
  ['收货地址不存在', { id: 2, nums: 5 }, { address: { id: 403 } }],
])('an order is refused: %s', (reason, items, more) => {
  expect(() => gives(items, more)).toThrow(reason)
})
