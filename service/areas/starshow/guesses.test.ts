/*
 * Plays bets on one subject from stake to payout and checks the balances, the pool and the
 * statistics. Users' calls go straight to the registered handlers, so a refusal is a thrown error.
 * Staff calls go through the operator's routes, where a refusal is a status code. The clock has to
 * pass the closing time before the winners can be announced.
 */
import { expect, test } from 'vitest'
import type { GuessCount, Guesses, OwnGuess } from '@/areas/starshow/guessRecord'
import { HOUR } from '@/libs/core/dates'
import { handlers, type Call } from '../../core/area'
import { moveClock } from '../../core/clock'
import { db, deleteAccount } from '../../core/db'
import { operator } from '../../core/operator'
import { FAN, FRIEND, HEAD, PLANNER } from '../../testing'
import { creditCoins, walletOf } from '../user/wallet'
import './guesses'

/** Subject with three winners and five coins per share. */
const DEBUT = 502

const ask = <Reply>(who: number, path: string, body: object = {}) => {
  const me = db.users.find(({ id }) => id === who)!
  return handlers[`/activity/guess/${path}`]!({ body, me, user: me } as Call) as Reply
}
const guess = (who: number, starids: number[], nsize = 1) =>
  ask(who, 'main', { id: DEBUT, tagid: 11, nsize, starids })
const reveal = async (stars: string) =>
  operator.request(`/guesses/${encodeURIComponent('揭晓')}`, {
    method: 'POST',
    body: JSON.stringify({ id: DEBUT, stars }),
  })
const coinsOf = (who: number) => walletOf(who).last_coin
/**
 * Coins on the subject of kind 2 in show 11, which is `DEBUT`. It has no sample bets, so this
 * starts at 0.
 */
const staked = () => ask<{ jclist: Guesses }>(FAN, 'subject').jclist[11]![2]!.data!.ttlcoins
const names = (...ids: number[]) =>
  ask<{ list: { starid: number; star: string }[] }>(FAN, 'stars', { tagid: 11 })
    .list.filter(({ starid }) => ids.includes(starid))
    .map(({ star }) => star)
    .join('、')

// Six shares at five coins make 30. Two of the bets name the same stars in a different order and
// must count as one combination.
test('the pool is divided among the correct guesses by shares, in whole coins', async () => {
  creditCoins(FRIEND, 100, '')
  guess(FAN, [1, 2, 3], 2)
  guess(FRIEND, [3, 1, 2], 1)
  guess(HEAD, [1, 2, 4], 3)
  expect([staked(), coinsOf(FAN)]).toEqual([30, 2476])
  const counts = () =>
    ask<{ list: GuessCount[] }>(FAN, 'stats', { subjectid: DEBUT }).list.map(({ size, status }) => [
      size,
      status,
    ])
  expect(counts()).toEqual([
    [2, 0],
    [1, 0],
  ])

  expect((await reveal(names(1, 2, 3))).status).toBe(409)
  // The subject closes after six days, so seven days end the betting and permit the announcement.
  moveClock(7 * 24 * HOUR)
  expect(() => guess(FAN, [1, 2, 3])).toThrow('活动已过期')
  // A refused announcement must leave the subject undecided, or the correct one after it would
  // fail.
  expect((await reveal(names(1, 2))).status).toBe(409)
  expect((await reveal(names(1, 2, 3))).status).toBe(200)
  expect((await reveal(names(1, 2, 4))).status).toBe(409)
  // The pool of 24 coins is shared 2 to 1.
  expect([FAN, FRIEND, HEAD].map(coinsOf)).toEqual([2476 + 16, 95 + 8, 285])
  expect(counts()).toEqual([
    [2, 1],
    [1, 2],
  ])
  const [own] = ask<{ list: OwnGuess[] }>(FAN, 'myjoin', { subject: 1 }).list
  expect(own).toMatchObject({ status: 1, nsize: 2 })
})

// The last case needs 498 × 5 = 2490 coins, just above the balance of 2486.
test.each([
  ['names a star twice', [1, 1, 2], 1, '请选择3位'],
  ['names too few stars', [1, 2], 1, '请选择3位'],
  ['names a star of another show', [1, 2, 15], 1, '请选择3位'],
  ['has no share', [1, 2, 3], 0, '请设置猜测份数'],
  ['has a fraction of a share', [1, 2, 3], 1.5, '请设置猜测份数'],
  ['costs more than the balance', [1, 2, 3], 498, '不足'],
])('a guess that %s costs nothing', (_, starids, nsize, says) => {
  expect(() => guess(FAN, starids, nsize)).toThrow(says)
  expect([coinsOf(FAN), staked()]).toEqual([2486, 0])
})

// Both bets cost 5 coins, which gives a pool of 8. The remaining winner gets all of it, since the
// shares of the deleted account don't count in the division.
test('the coins of a deleted account stay in the pool, and it wins nothing', async () => {
  creditCoins(PLANNER, 100, '')
  guess(PLANNER, [1, 2, 3], 1)
  guess(FAN, [1, 2, 3], 1)
  deleteAccount(db.users.find(({ id }) => id === PLANNER)!)
  moveClock(7 * 24 * HOUR)
  await reveal(names(1, 2, 3))
  expect(coinsOf(FAN)).toBe(2481 + 8)
})
