/*
 * Tests that exchanges and games change coins, stock and cards together, or not at all when
 * refused. The records are rebuilt before each test, which also sets the number of games back to
 * 0.
 */
import { beforeEach, expect, test } from 'vitest'
import { db, resetRecords } from '../../core/db'
import { walletOf } from '../user/wallet'
import { cards } from './cards'
import { draw, exchange, plaza } from './plaza'

beforeEach(resetRecords)

const me = db.users[0]!
const have = () => ({
  coins: walletOf(me.id).last_coin,
  cards: cards.held.filter(({ userid }) => userid === me.id).length,
})

test('an exchange updates coins, stock and cards together', () => {
  const item = plaza.offers[0]!
  const before = have()
  exchange(me, item)
  expect(have()).toEqual({ coins: before.coins - 60, cards: before.cards + 1 })
  // The sample starts with 37 given out.
  expect(item.cnums).toBe(38)
  expect(cards.held[0]).toMatchObject({ name: '应援九折卡', ratio: 10, ustype: 2, isuse: 0 })
})

test.each([
  ['is sold out', { csize: 5, cnums: 5 }],
  ['is no longer offered', { isexpire: 1 }],
  ['needs a higher love score', { starid: 1, lscore: 456 }],
  ['has reached its daily limit', { climit: 1 }],
  ['has reached its limit per user', { ulimit: 1 }],
  ['costs more than the user has', { cashcoins: 1_000_000 }],
])('an item that %s costs nothing', (_, fields) => {
  const item = plaza.offers[0]!
  // This first exchange is what fills the limits of 1 per day and per user in the cases below.
  exchange(me, item)
  Object.assign(item, fields)
  // Taken after the first exchange, so that only the refused one is measured.
  const before = have()
  expect(() => exchange(me, item)).toThrow()
  expect(have()).toEqual(before)
})

test('a game costs coins whether it is won or lost', () => {
  const before = have()
  // With draws at 0 the first game wins and the second loses; both cost 5 coins.
  const won = draw(me, 5, '摇一摇')
  expect(cards.held[0]).toMatchObject({ name: won!.name, userid: me.id })
  expect(draw(me, 5, '摇一摇')).toBeUndefined()
  expect(have()).toEqual({ coins: before.coins - 10, cards: before.cards + 1 })
})
