import { expect, test } from 'vitest'
import type { Standings } from '@/areas/funding/auctionSrv'
import type { Project } from '@/areas/funding/projectRecord'
import { canChangeAddress, KIND, REFUNDED } from '@/areas/order/orderRecord'
import type { BidTerms } from '@/components/auctions/bids'
import { HOUR } from '@/libs/core/dates'
import { catchUp, moveClock } from '../../core/clock'
import { db, deleteAccount } from '../../core/db'
import { pages } from '../../core/pages'
import { toBuyerView, findOrders, redeem, statusOf } from '../order/orders'
import './auctions'
import './handlers'
import { projectOf } from './projects'
import './shipping'
import '../station/members'
import { at, call, FAN, form, FRIEND, goods, HEAD, launch, OTHER_HEAD } from '../../testing'

const MINUTE = HOUR / 60
const item = { ...goods, price: '10', store: '1', maxbuy: '' }
const auction = { ostype: 3, amount: '100', isaddress: 0, isrefunds: 1, goods: [item] }

const order = (who: number, yyaid: number, nums: number) =>
  call<{ charge: string }>(who, '/auction/build', { yyaid, nums, paytype: 1, channel: 'alipay' })
const bid = (who: number, id: number, nums: number) => redeem(order(who, id, nums).charge)
const terms = (who: number, yyaid: number) => call<BidTerms>(who, '/auction/minprice', { yyaid })
const show = (id: number) => call<{ datas: Project }>(FAN, '/detail', { id }).datas
const standings = (id: number) => {
  const { list } = call<{ datas: Standings }>(FAN, '/auction/stats', { id }).datas
  return list.map(({ userid, amount }) => [userid, amount])
}

test('a bid must exceed the last winning place, unless a place is free', async () => {
  const id = await launch({ ...auction, goods: [{ ...item, store: '2' }] })
  bid(FAN, id, 2)
  expect(terms(FRIEND, id)).toEqual({ amount: 0, paiedAmount: 0 })
  bid(FRIEND, id, 2)
  // On a tie, the earlier bidder leads.
  expect(standings(id)).toEqual([
    [FAN, 120],
    [FRIEND, 120],
  ])
  expect(terms(OTHER_HEAD, id)).toEqual({ amount: 120, paiedAmount: 0 })
  expect(() => order(OTHER_HEAD, id, 2)).toThrow('当前出价不能少于120元')
  bid(OTHER_HEAD, id, 3)
  expect(terms(FAN, id)).toEqual({ amount: 0, paiedAmount: 120 })
  expect(terms(FRIEND, id)).toEqual({ amount: 0, paiedAmount: 120 })
})

test('the first bid in an auction without a start price is at least one step', async () => {
  const id = await launch({ ...auction, amount: '' })
  expect(() => order(FAN, id, 0)).toThrow()
  bid(FAN, id, 1)
  expect(standings(id)).toEqual([[FAN, 10]])
})

test('a late payment extends the auction; payments after the end and losing bids are refunded', async () => {
  const id = await launch(auction)
  bid(FAN, id, 2)
  moveClock(show(id).ltime - 240)
  const late = order(FAN, id, 2)
  // The clock may advance by a second between two requests.
  const later: unknown = expect.closeTo(show(id).ltime + 300, -1)
  bid(FRIEND, id, 3)
  expect(show(id)).toMatchObject({ ltimes: 1, ltime: later, donation: 250 })
  // Saving a form that was opened before the extension doesn't undo the extension.
  call(HEAD, '/editinfo', {
    ...form,
    ...auction,
    id,
    goods: [{ ...item, id: show(id).goods[0]!.id }],
  })
  expect(show(id).ltime).toEqual(later)
  moveClock(10 * MINUTE)
  catchUp()
  redeem(late.charge)
  const own = findOrders(
    (row) => row.optype === KIND.FUNDING && row.refid === id && row.userid === FAN,
  )
  expect(own.map(statusOf)).toEqual([REFUNDED, REFUNDED])
  expect(show(id)).toMatchObject({ donation: 130, sellstats: 1 })
  // The final standings stay visible.
  expect(standings(id)).toEqual([
    [FRIEND, 130],
    [FAN, 120],
  ])
})

test('a fixed end is never extended, losing bids are refunded only if promised, and only the winner gets a parcel', async () => {
  const id = await launch({ ...auction, bmtype: 1, isrefunds: 0 })
  bid(FAN, id, 2)
  moveClock(show(id).ltime - 120)
  bid(FRIEND, id, 3)
  bid(FRIEND, id, 2)
  expect(show(id).ltimes ?? 0).toBe(0)
  moveClock(3 * MINUTE)
  catchUp()
  expect(show(id).donation).toBe(270)
  const { link } = call<{ link: string }>(HEAD, '/mine/dolink', { yyaid: id })
  const parcels = await (await pages.request(new URL(link).pathname)).text()
  const ordersOf = (who: number) => findOrders((row) => row.refid === id && row.userid === who)
  // The winner has paid twice but gets one parcel.
  const [field, ...more] = parcels.match(/trackno-\d+/g)!
  expect(more).toEqual([])
  expect(parcels).toContain(`${item.name} ×1<`)
  const body = new URLSearchParams({ [field]: 'SF1', [field.replace('trackno', 'express')]: 'ems' })
  await pages.request(/\/idols\/parcels\/[\w-]+/.exec(parcels)![0], { method: 'POST', body })
  expect(ordersOf(FRIEND).map((row) => row.shipstatus)).toEqual([1, 1])
  expect(ordersOf(FAN).map((row) => canChangeAddress(toBuyerView(row)))).toEqual([false])
})

test.each([
  [{ amount: '很多' }, '商品价格应为数字'],
  [{ goods: [{ ...item, store: '21' }] }, '中标人数应在1,20之间'],
])('an auction with invalid fields is refused: %o', (fields, says) => {
  expect(() => call(HEAD, '/apply', { ...form, ...auction, ...fields })).toThrow(says)
})

test('the launching station can’t bid, nor worsen the terms after a bid', async () => {
  const two = { ...item, store: '2' }
  const id = await launch({ ...auction, goods: [two] })
  expect(() => terms(HEAD, id)).toThrow('不能参与本站的竞拍')
  expect(() => order(HEAD, id, 2)).toThrow('不能参与本站的竞拍')
  const save = (store: string, expire: string) =>
    call(HEAD, '/editinfo', { ...form, ...auction, id, expire, goods: [{ ...two, store }] })
  save('1', at(12))
  save('2', at(24))
  bid(FAN, id, 2)
  expect(() => save('1', at(24))).toThrow('中标人数不能减少')
  expect(() => save('2', at(23))).toThrow('截止日期不能提前')
  save('3', at(48))
  expect(show(id).goods[0]!.store).toBe(3)
  expect(Math.round(show(id).ltime / HOUR)).toBe(48)
})

test('bidders can go on after they are renamed or made members, and after a new private code', async () => {
  const id = await launch(auction)
  bid(FAN, id, 2)
  bid(FRIEND, id, 3)
  call(HEAD, '/editinfo', { ...form, ...auction, id, privacy: 1, cryptcode: 'Secret99' })
  call(HEAD, '/teamer/adduser', { userid: FAN, role: 0, access: [] })
  const fan = db.users.find((user) => user.id === FAN)!
  fan.nickname = '小满月'
  bid(FAN, id, 2)
  bid(FRIEND, id, 2)
  expect(standings(id)).toEqual([
    [FRIEND, 150],
    [FAN, 140],
  ])
  deleteAccount(fan)
  const { list } = call<{ list: object[] }>(FRIEND, '/join', { id })
  expect(list[1]).toMatchObject({ userid: FAN, nick: '已注销用户', avatar: '' })
})

test('the only item of an auction can’t be deleted', () => {
  const { id } = call<{ id: number }>(HEAD, '/apply', { ...form, ...auction })
  const [stored] = projectOf(id).goods
  expect(() => call(HEAD, '/mine/delete', { yyaid: id, id: stored!.id })).toThrow('无法删除')
})

test('only auctions accept bids, and they can’t be bought directly', async () => {
  const [sale, id] = [await launch(), await launch(auction)]
  expect(() => order(FAN, sale, 1)).toThrow('活动不存在')
  const items = [{ id: show(id).goods[0]!.id, nums: 1 }]
  expect(() => call(FAN, '/join/build', { yyaid: id, items })).toThrow('活动不存在')
})
