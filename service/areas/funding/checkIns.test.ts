import { expect, test } from 'vitest'
import type { CheckInRow, DailyFigures, OwnCheckIns } from '@/areas/funding/signSrv'
import { DAY, HOUR } from '@/libs/core/dates'
import { moveClock, seconds } from '../../core/clock'
import { redeem } from '../order/orders'
import './checkIns'
import './handlers'
import { at, call, FAN, form, FRIEND, goods, HEAD, launch } from '../../testing'

const item = { ...goods, name: '打卡应援', price: '5', maxbuy: 1 }
const project = { ostype: 4, bmtype: 2, isaddress: 0, expire: at(24 * 20), goods: [item] }

const order = (who: number, yyaid: number, nums = 1) =>
  call<{ charge: string }>(who, '/daysign/build', { yyaid, nums, paytype: 1, channel: 'alipay' })
const checkIn = (who: number, id: number, nums = 1) => redeem(order(who, id, nums).charge)
const mine = (who: number, id: number) =>
  call<{ stats: OwnCheckIns }>(who, '/daysign/mine', { id }).stats

/** Moves the clock to half past midnight in Shanghai, when other time zones still have the day before. */
const toHalfPastMidnight = () => moveClock(DAY + HOUR / 2 - ((seconds() + 8 * HOUR) % DAY))

test('a missed day ends the series but not the total', async () => {
  const id = await launch(project)
  toHalfPastMidnight()
  const counts = () => {
    const { tstats, lstats } = mine(FAN, id)
    return [tstats, lstats]
  }
  checkIn(FAN, id)
  expect(() => order(FAN, id)).toThrow('本日已签到')
  expect(() => order(FRIEND, id, 2)).toThrow('每天仅能打卡一次')
  moveClock(DAY)
  // Today's check-in is still missing, but doesn't break the series yet.
  expect(counts()).toEqual([1, 1])
  checkIn(FAN, id)
  checkIn(FRIEND, id)
  expect(counts()).toEqual([2, 2])
  expect([mine(FAN, id).ratio, mine(FRIEND, id).ratio]).toEqual(['100%', '0%'])
  moveClock(2 * DAY)
  expect(counts()).toEqual([2, 0])
  checkIn(FAN, id)
  expect(counts()).toEqual([3, 1])

  const { list } = call<{ list: CheckInRow[] }>(FAN, '/daysign/dolist', { id })
  expect(list.map(({ userid, lstats }) => [userid, lstats])).toEqual([
    [FAN, 1],
    [FRIEND, 0],
  ])
  const { stats } = call<{ stats: DailyFigures }>(FAN, '/daysign/stats', { id })
  expect(stats.series.paystats.slice(-4)).toEqual([5, 10, 0, 5])
  expect(stats.series.signstats.slice(-4)).toEqual([1, 2, 0, 1])
})

test('a user with two orders for a day pays only once', async () => {
  const id = await launch(project)
  const [first, second] = [order(FAN, id), order(FAN, id)]
  expect([redeem(second.charge), redeem(first.charge)]).toEqual([true, false])
  expect(mine(FAN, id).amount).toBe(5)
})

test('several check-ins on a day count once, and the calendar has whole weeks from Monday on', async () => {
  const id = await launch({ ...project, goods: [{ ...item, maxbuy: 0 }] })
  checkIn(FAN, id, 3)
  checkIn(FAN, id)
  const { tstats, amount, sign } = mine(FAN, id)
  expect([tstats, amount]).toEqual([1, 20])
  expect(sign.list.length % 7).toBe(0)
  const [first] = sign.list
  const monday = first!.symd.replace(/^(....)(..)(..)$/, '$1-$2-$3')
  expect(new Date(monday).getUTCDay()).toBe(1)
  expect(sign.list.filter(({ stats }) => stats)).toHaveLength(1)
})

test('a check-in project needs a price', () => {
  const free = [{ ...item, price: '0' }]
  expect(() => call(HEAD, '/apply', { ...form, ...project, goods: free })).toThrow('价格应在')
})
