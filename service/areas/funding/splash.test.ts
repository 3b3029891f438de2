/*
 * Tests the competition for splash days through the request handlers, from the application to the
 * pictures on screen. The bare imports matter, because loading a module such as `./splash`
 * registers its handlers. Time passes only by `moveClock`, and `catchUp` then runs the work that
 * is due. The last two tests both rely on a sample leader with 2999 supporters, one short of the
 * limit that must be exceeded.
 */
import { expect, test } from 'vitest'
import type { Contender, SplashRights } from '@/areas/funding/openSrv'
import type { Project } from '@/areas/funding/projectRecord'
import type { CalendarMonth } from '@/components/time/calendar'
import { closingTime } from '@/areas/funding/splashDay'
import { dateStr, DAY, HOUR } from '@/libs/core/dates'
import type { SiteNotice } from '@/state/userRecord'
import { catchUp, moveClock, seconds } from '../../core/clock'
import { db } from '../../core/db'
import { handlers, type Call } from '../../core/area'
import { findOrders, redeem } from '../order/orders'
import { at, call, FAN, form, FRIEND, HEAD, launch, OTHER_HEAD } from '../../testing'
import '../home/handlers'
import './handlers'
import './refunds'
import './splash'
import './support'

const day = (ahead: number) => dateStr(seconds() + ahead * DAY)
const symd = (ahead: number) => Number(day(ahead).replaceAll('-', ''))
/**
 * `goods` can stay empty, because the service adds the single item of a splash project itself.
 */
const splash = (ahead: number) => ({ ...form, title: '开屏', reserve: day(ahead), goods: [] })

/** Sends a request under `/coopen`, which isn't part of `/idols`. */
const ask = <Reply>(who: number, path: string, body: object = {}) => {
  const me = db.users.find(({ id }) => id === who)!
  return handlers[`/coopen${path}`]!({ body, me, user: me } as Call) as Reply
}
const stars = (ahead: number) =>
  ask<{ stars: Contender[] }>(FAN, '/joinStar', { symd: symd(ahead) }).stars
/**
 * 0 means that nobody competes for the day, 1 that there are contenders, and 2 that the day has
 * been won.
 */
const mark = (ahead: number) =>
  ask<{ data: CalendarMonth[] }>(FAN, '/reserve')
    .data.flatMap(({ list }) => list)
    .find((row) => Number(row.symd) === symd(ahead))!.isreserve

/** Sends a request of the home tab. */
const told = <Reply>(path: string, body: object = {}) => handlers[path]!({ body } as never) as Reply
/** `start` returns the current splash screen, `latest` the last star that had one. */
const start = () => told<{ ads: object[] }>('/ads', { ostype: 1 }).ads
const latest = () => told<{ list: object[] }>('/indexv2/openads').list[0]

/**
 * Buys one piece of the project's first item and redeems the charge, so that the support counts as
 * paid.
 */
function support(who: number, yyaid: number) {
  const { goods } = call<{ datas: Project }>(who, '/detail', { id: yyaid }).datas
  const items = [{ id: goods[0]!.id, nums: 1 }]
  const body = { yyaid, items, paytype: 1, channel: 'alipay' }
  redeem(call<{ charge: string }>(who, '/join/build', body).charge)
}

test('stations apply at least three days ahead, for at most three days a year', async () => {
  expect(() => call(HEAD, '/apply', splash(2))).toThrow('3天之后')
  // The calendar covers only twelve months, so a day 400 days ahead isn't offered.
  expect(() => call(HEAD, '/apply', splash(400))).toThrow('不可用')
  // The project ends at the deadline for day 3, long before this start.
  expect(() => call(HEAD, '/apply', { ...splash(3), start: at(99) })).toThrow('晚于开始时间')
  // The service ignores the `expire` and the price sent here. The checks below expect the closing
  // time of the day and the fixed 0.2.
  const id = await launch({ ...splash(3), expire: at(999), goods: [{ price: 99 }] })
  const { reserve, ltime, goods } = call<{ datas: Project }>(FAN, '/detail', { id }).datas
  expect(reserve).toBe(symd(3))
  expect(dateStr(seconds() + ltime, 'Y-m-d h:i')).toBe(closingTime(symd(3)))
  expect(goods).toMatchObject([{ price: 0.2, maxbuy: 1 }])
  // The sample project uses the star's second day. Another station of the same star may compete for the same day.
  call(HEAD, '/apply', splash(20))
  // Days 3, 9 and 20 are the three that a star may have, so a fourth is refused.
  expect(() => call(HEAD, '/apply', splash(21))).toThrow('最多申请3个')
  // Day 20 already counts for the star, so applying for it again adds no day.
  call(OTHER_HEAD, '/apply', splash(20))
  expect(ask(OTHER_HEAD, '/check')).toMatchObject({ islimit: true })
})

test('the leader with more than 3000 supporters wins the day, and only its station uploads pictures', () => {
  const [leader, second] = stars(9) as [Contender, Contender]
  expect([leader.joinstat, second.joinstat]).toEqual([2999, 1846])
  support(FAN, leader.id)
  expect(() => support(FAN, leader.id)).toThrow('限购')
  support(FRIEND, leader.id)
  expect([stars(9)[0]!.joinstat, mark(9)]).toEqual([3001, 1])

  const files = { ads: '/short.png', lads: '/long.png' }
  const file = { type: 'image/png', bytes: new Uint8Array() }
  // `/coopen/setads` accepts only paths of stored files, but doesn't look at their content.
  for (const path of Object.values(files)) db.files.set(path, file)
  const hand = (who: number) => ask(who, '/setads', { id: leader.id, ...files })
  expect(ask<SplashRights>(HEAD, '/check').sitem).toBeNull()
  expect(() => hand(HEAD)).toThrow('暂未获得')

  // Kept before the clock moves, because `symd(9)` would mean a later day afterwards.
  const reserve = symd(9)
  // Moves exactly to the deadline, which already counts as closed. `moveClock` takes the seconds
  // to go forward, hence the difference.
  moveClock(Date.parse(`${closingTime(reserve).replace(' ', 'T')}:00+08:00`) / 1000 - seconds())
  const won = () => {
    const me = db.users.find(({ id }) => id === HEAD)!
    const { list } = handlers['/user/sitemsg']!({ me, body: {} } as Call) as { list: SiteNotice[] }
    return list.filter(({ link }) => link === `/pages/idols/coopen_up?id=${leader.id}`)
  }
  expect(won()).toHaveLength(0)
  catchUp()
  moveClock(HOUR)
  // The second run must not send the notice again, as the day is remembered in `told`.
  catchUp()
  expect(won()).toHaveLength(1)
  expect(ask<SplashRights>(HEAD, '/check').sitem).toEqual({ id: leader.id, reserve })
  expect(ask<SplashRights>(OTHER_HEAD, '/check').sitem).toBeNull()
  expect(mark(1)).toBe(2)
  expect(() => hand(OTHER_HEAD)).toThrow('活动不存在')
  hand(HEAD)
  // The pictures are stored, but they are shown only from midnight of the won day.
  expect(start()).not.toMatchObject([files])
  expect(latest()).toMatchObject({ periods: 25 })
  moveClock(12 * HOUR)
  expect(start()).toMatchObject([files])
  expect(latest()).toMatchObject({ ads: files.ads, star: '林夏', periods: 26 })
  moveClock(DAY)
  expect(start()).not.toMatchObject([files])
})

test('3000 supporters are not enough, and nobody gets a refund', () => {
  const [leader] = stars(9) as [Contender]
  support(FAN, leader.id)
  // A support with `orderid` 0 has no order, so this finds the one that was just paid.
  const orderids = [findOrders(({ refid }) => refid === leader.id)[0]!.id]
  expect(() => call(HEAD, '/refund', { yyaid: leader.id, orderids })).toThrow('不支持退款')
  // This is the splash day itself, which `/coopen/check` still considers. The result is null
  // because 3000 doesn't exceed the limit, not because the day is over.
  moveClock(9 * DAY)
  expect(ask<SplashRights>(HEAD, '/check').sitem).toBeNull()
})
