/*
 * Tests coin auctions on the sample act whose prize goes to one winner. Each test starts from the
 * sample state, where friend has bid 180 coins in total and head 90, and then drives bid() and the
 * clock. Expected balances follow from the starting coins: me 2486, friend 0, head 300.
 */
import { beforeEach, expect, test } from 'vitest'
import { catchUp, moveClock, resetClock, seconds } from '../../core/clock'
import { db, deleteAccount, resetRecords } from '../../core/db'
import { walletOf } from '../user/wallet'
import { bid, biddersOf, termsFor } from './auctions'
import { cards } from './cards'
import { plaza, type Act } from './plaza'

const [me, friend, head] = db.users.map(({ id }) => id) as [number, number, number]
let act: Act

beforeEach(() => {
  // The clock goes back before the records, because the sample acts compute start and expire from
  // seconds() when they are built.
  resetClock()
  resetRecords()
  act = plaza.acts.find(({ title }) => title === '林夏演唱会前排手幅')!
})

/**
 * Moves the clock relative to the current end. With 301 s left, goTo(180) moves it 121 s forward;
 * after an extension it counts from the new end.
 */
const goTo = (secondsBeforeEnd: number) => moveClock(act.expire - seconds() - secondsBeforeEnd)
const coinsOf = (userid: number) => walletOf(userid).last_coin
const standings = () => biddersOf(act).map(({ userid, amount }) => [userid, amount])

test('bids add up, and of equal sums the earlier one leads', () => {
  expect(coinsOf(friend)).toBe(0)
  expect(termsFor(act, me)).toEqual({ coins: 50, paiedCoins: 0 })
  bid(act, me, 90)
  expect(standings()).toEqual([
    [friend, 180],
    [head, 90],
    [me, 90],
  ])
  expect(termsFor(act, me)).toEqual({ coins: 10, paiedCoins: 90 })
  // me now has 180 as well, but friend got there first and stays ahead.
  bid(act, me, 90)
  expect(standings().slice(0, 2)).toEqual([
    [friend, 180],
    [me, 180],
  ])
  expect([coinsOf(me), act.joins]).toEqual([2486 - 180, 7])
})

test.each([
  ['below the start price', () => bid(act, me, 49), '不能少于50个'],
  ['below the minimum increase', () => bid(act, head, 9), '不能少于10个'],
  ['of a fraction of a coin', () => bid(act, me, 50.5), '不能少于'],
  ['above the balance', () => bid(act, head, 301), '不足'],
  ['before the start', () => bid(plaza.acts[2]!, me, 100), '尚未开始'],
  ['in a lottery', () => bid(plaza.acts[0]!, me, 100), '尚未开始'],
  ['after the end', () => (goTo(0), bid(act, me, 50)), '已结束'],
])('a bid %s costs nothing', (_, make, says) => {
  expect(make).toThrow(says)
  expect([coinsOf(me), coinsOf(head), act.joins]).toEqual([2486, 300, 5])
})

test('a late bid extends the auction; winners get the item, others a partial refund', () => {
  const end = act.expire
  // One second more than OVERTIME is left, so this bid doesn't extend the auction.
  goTo(301)
  bid(act, me, 190)
  expect([act.expire, act.step]).toEqual([end, 0])
  goTo(180)
  bid(act, head, 110)
  // The end moves by the full 300 s, although 180 s were left.
  expect([act.expire, act.step]).toEqual([end + 300, 1])

  goTo(0)
  catchUp()
  // The second run must not hand out the prize or the refunds again.
  catchUp()
  const things = cards.held.filter(({ name }) => name === act.title)
  expect(things.map(({ userid }) => userid)).toEqual([head])
  // head wins with 90 + 110 = 200. The others get 80% back: 152 of 190 and 144 of 180.
  expect([me, friend, head].map(coinsOf)).toEqual([2486 - 190 + 152, 144, 190])
})

test('a user who has deleted their account wins nothing', () => {
  deleteAccount(db.users.find(({ id }) => id === friend)!)
  expect(standings()).toEqual([[head, 90]])
})
