import { beforeEach, expect, test } from 'vitest'
import type { Contributor, ProjectStar, RankedStar } from '@/areas/charity/donationRecord'
import { REFUNDED } from '@/areas/order/orderRecord'
import { handlers, type Call } from '../../core/area'
import { moveClock, resetClock } from '../../core/clock'
import { db, resetRecords } from '../../core/db'
import { changeOrder } from '../order/orders'
import { paidBefore } from '../order/pastOrders'
import { MARKET_PROJECT } from './catalogue'
import { giftTo, recordDonation } from './donations'
import './rankings'

beforeEach(() => {
  resetClock()
  resetRecords()
})

const DAY = 24 * 3600_000
const [FAN, FRIEND] = db.users.map(({ id }) => id) as [number, number]
/** Nobody has given anything for this one yet. */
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

test('a donation counts for star, fan and project until it is refunded, and is new for a month', () => {
  const paid = order(60.5)
  recordDonation({ ...gift, orders: [paid] })
  recordDonation({ ...gift, goods: '图书 30 册' })
  const sum = { score: 80, amount: 60.5, times: 2 }
  expect(standing()).toMatchObject(sum)
  expect(fans()).toMatchObject([{ userid: FAN, ...sum }])
  expect(projectSum()).toBe(60.5)

  expect(standing(2)).toMatchObject(sum)
  moveClock(31 * DAY)
  expect([standing(2), standing()?.score]).toEqual([undefined, 80])

  changeOrder(paid, { status: REFUNDED })
  expect(standing()).toMatchObject({ score: 20, amount: 0, times: 1 })
  expect(projectSum()).toBeUndefined()
})

test('who gives without a name counts apart, and nothing tells who it is', () => {
  recordDonation({ ...gift, userid: FRIEND, amount: 75, anonymous: true })
  recordDonation({ ...gift, userid: FRIEND, amount: 10 })
  const [unknown, friend] = fans()
  expect(unknown).toMatchObject({ score: 75, userid: -1, user: { nick: '匿名用户', avatar: '' } })
  expect(friend).toMatchObject({ score: 10, userid: FRIEND })
})

test('a search keeps the places of the stars', () => {
  const [found] = ranked(1, '沈')
  expect(found).toEqual(ranked(1).find(({ star }) => star === '沈星禾'))
  expect(found!.rank).toBeGreaterThan(1)
})
