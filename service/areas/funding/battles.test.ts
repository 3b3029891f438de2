import { expect, test } from 'vitest'
import type { Curves, GroupActivity, GroupProject, Standing } from '@/areas/funding/pkgroupSrv'
import type { Battle, Project } from '@/areas/funding/projectRecord'
import { HOUR } from '@/libs/core/dates'
import { moveClock } from '../../core/clock'
import { redeem } from '../order/orders'
import { stationOfUser } from '../station/stations'
import {
  at,
  call,
  FAN,
  FINANCE,
  form,
  goods,
  HEAD,
  launch,
  OTHER_HEAD,
  review,
} from '../../testing'
import './battles'
import './handlers'
import './support'

const CODE = 'battle01'
const gift = { ...goods, price: '500', store: '99999', issurpass: 1, maxbuy: '' }
const battle = { ...form, ostype: 2, isaddress: 0, pkgroup: CODE, goods: [gift] }

const show = (id: number) => call<{ datas: Project }>(FAN, '/detail', { id }).datas
const hoursLeft = (id: number) => Math.round(show(id).ltime / HOUR)
const group = (who: number, id: number) =>
  call<{ list: GroupProject[]; activity: GroupActivity<string> }>(who, '/pkgroup/activity', { id })
const ids = (who: number, id: number) => group(who, id).list.map((row) => row.id)
const standings = (pkgroup = CODE) =>
  call<{ list: Standing[] }>(FAN, '/pkgroup/pkstats', { pkgroup }).list.map((row) => [
    row.id,
    row.donation,
  ])

function buy(yyaid: number, nums: number) {
  const items = [{ id: show(yyaid).goods[0]!.id, nums }]
  const body = { yyaid, items, paytype: 1, channel: 'alipay' }
  redeem(call<{ charge: string }>(FAN, '/join/build', body).charge)
}

/** Launches a battle of two stations. The first one leads; the dates of the second are ignored. */
async function fight() {
  const leader = await launch(battle, HEAD)
  const member = await launch({ ...battle, start: at(-9), expire: at(99) }, OTHER_HEAD)
  return { leader, member }
}

test('a new member gets the term of the group, and a new end applies to all members', async () => {
  const { leader, member } = await fight()
  expect([hoursLeft(leader), hoursLeft(member)]).toEqual([24, 24])
  const move = (who: number, id: number, hours: number) =>
    call(who, '/pkgroup/setexpire', { id, start: at(-1), expire: at(hours) })
  expect(() => move(OTHER_HEAD, member, 48)).toThrow('仅组队PK发起者')
  expect(() => move(FINANCE, leader, 48)).toThrow('权限')
  // An end in the past would end the battle for both stations at once.
  expect(() => move(HEAD, leader, -0.5)).toThrow('晚于当前时间')
  move(HEAD, leader, 48)
  expect([hoursLeft(leader), hoursLeft(member)]).toEqual([48, 48])
  // Saving a form that was opened before doesn't restore the old end.
  call(OTHER_HEAD, '/editinfo', { ...battle, id: member, goods: [] })
  expect(hoursLeft(member)).toBe(48)
  moveClock(49 * HOUR)
  expect(() => move(HEAD, leader, 99)).toThrow('已经结束')
  expect(() => call(OTHER_HEAD, '/apply', battle)).toThrow('已经结束')
})

test('only the leader removes members, only the others can leave, and former members are not in the standings', async () => {
  const { leader, member } = await fight()
  const third = await launch(battle, OTHER_HEAD)
  expect(ids(HEAD, leader)).toEqual([leader, member, third])
  expect(JSON.parse(group(HEAD, leader).activity.pkargs)).toEqual({ isowner: true })
  expect(JSON.parse(group(OTHER_HEAD, third).activity.pkargs)).toEqual({ isowner: false })
  expect(() => call(HEAD, '/pkgroup/quitgroup', { id: leader })).toThrow('无法退出')
  expect(() => call(OTHER_HEAD, '/pkgroup/quitforce', { id: member, ids: [leader] })).toThrow('仅')
  expect(() => call(HEAD, '/pkgroup/quitgroup', { id: member })).toThrow('活动不存在')
  call(HEAD, '/pkgroup/quitforce', { id: leader, ids: [third, leader] })
  call(OTHER_HEAD, '/pkgroup/quitgroup', { id: member })
  expect(ids(HEAD, leader)).toEqual([leader])
  expect(standings()).toEqual([[leader, 0]])
  expect(standings('')).toEqual([])
  expect(() => group(OTHER_HEAD, member)).toThrow('不在组队中')
  call(OTHER_HEAD, '/editinfo', { ...battle, id: member, expire: at(48), goods: [] })
  expect([hoursLeft(member), hoursLeft(leader)]).toEqual([48, 24])
})

test('a station whose code was taken in the meantime gets an error, and joins only on request', async () => {
  const create = { ...battle, pkargs: { pkgroup: CODE, isowner: 1 } }
  const leader = await launch(create, HEAD)
  expect(() => call(OTHER_HEAD, '/apply', create)).toThrow('该组队号已存在')
  const { id } = call<{ id: number }>(OTHER_HEAD, '/apply', battle)
  // Until the project is online, its form contains the dates of the leader.
  const again = { ...create, id, goods: [] }
  expect(() => call(OTHER_HEAD, '/apply', { ...again, expire: at(99) })).toThrow('由发起者设定')
  call(OTHER_HEAD, '/apply', again)
  expect(group(HEAD, leader).activity.id).toBe(leader)
})

test('a refused leader can’t reopen a battle that has ended for the others', async () => {
  const { id: leader } = call<{ id: number }>(HEAD, '/apply', battle)
  await review(leader, '拒绝')
  const member = await launch(battle, OTHER_HEAD)
  moveClock(25 * HOUR)
  const again = { ...battle, id: leader, expire: at(99), goods: [] }
  expect(() => call(HEAD, '/apply', again)).toThrow('该组队PK已经结束')
  expect(show(member).ltime).toBeLessThan(0)
  call(HEAD, '/apply', { ...again, pkgroup: 'battle02' })
})

test('a project can’t join the battle of another star', async () => {
  await launch(battle)
  stationOfUser(OTHER_HEAD)!.starid = 2
  expect(() => call(OTHER_HEAD, '/apply', battle)).toThrow('同一明星')
  expect(() => call(HEAD, '/apply', { ...battle, pkgroup: 'no-code' })).toThrow('不符合要求')
})

test('standings, curves and the list of battles follow the payments, the highest first', async () => {
  const { leader, member } = await fight()
  moveClock(HOUR)
  buy(leader, 1)
  moveClock(2 * HOUR)
  buy(member, 4)
  expect(standings()).toEqual([
    [member, 2000],
    [leader, 500],
  ])
  const body = { actids: [`${leader}`, '999999', `${member}`] }
  const { categories, series } = call<{ datas: Curves }>(FAN, '/pkgroup/pkdetail', body).datas
  expect(categories).toHaveLength(series[leader]!.data.length)
  // Amounts at the start, after three hours, and after the last payment.
  const curve = (id: number) => [0, 3, -1].map((point) => series[id]!.data.at(point))
  expect([curve(leader), curve(member)]).toEqual([
    [0, 500, 500],
    [0, 0, 2000],
  ])
  const [newest] = call<{ list: Battle[] }>(FAN, '/pkstats/dolist', { start: 0, limit: 10 }).list
  expect(newest!.items.map(({ id, amount }) => [id, amount])).toEqual(standings())
})
