/*
 * Checks the payment and new total of a bid, and the ranks of sorted bids.
 */
import { expect, test } from 'vitest'
import { bidOf, placesOf } from './bids'

// In the second row a paid sum of 0 counts as no bid yet, so the start price is added: 1 + 100 =
// 101.
test.each([
  [0, 1, { amount: 0 }, { amount: 100, total: 100 }],
  [1, 1, { amount: 100, paiedAmount: 0 }, { amount: 101, total: 101 }],
  [20, 1, { amount: 1, paiedAmount: 150 }, { amount: 20, total: 170 }],
  [2, 10.1, { amount: 1, paiedAmount: 0.1 }, { amount: 20.2, total: 20.3 }],
])('%i steps of %d yuan on %o cost %o', (steps, step, terms, bid) =>
  expect(bidOf(steps, { start: 100, step }, terms)).toEqual(bid),
)

test('equal bids share a rank, and the next bid keeps its own', () =>
  expect(placesOf([90, 90, 80, 80, 1])).toEqual([1, 1, 3, 3, 5]))
