/*
 * Tests which payments a discount card accepts, and its way from reserved to released or used up.
 * Each test holds exactly one card and pays 100 in area 2 unless it overrides that.
 */
import { expect, test } from 'vitest'
import {
  cards,
  countUsable,
  discountCard,
  give,
  releaseCard,
  reserveCard,
  useUpCard,
} from './cards'

const ME = 1
const payment = { userid: ME, usage: 2, amount: 100, use: 'order/1' } as const

/** Replaces all cards by one new card of the test user. */
function hold(...gift: Parameters<typeof discountCard>) {
  cards.held = []
  give(ME, discountCard(...gift))
  return cards.held[0]!.id
}

test.each([
  ['of another user', {}, { userid: 2 }],
  ['for another area', { ustype: 7 }, {}],
  ['for one area, in a payment that accepts only general cards', { ustype: 2 }, { usage: 0 }],
  ['that has expired', { expire: -1 }, {}],
  ['for larger payments', { lamount: 101 }, {}],
] as const)('a card %s gives no discount', (_, terms, other) => {
  const id = hold('八折卡', 2, 20, terms)
  expect(() => reserveCard(id, { ...payment, ...other })).toThrow()
  // The refusal comes before the card is reserved, so it stays unused.
  expect(cards.held[0]!.isuse).toBe(0)
})

test('a card is used once, and only an unpaid order releases it', () => {
  const id = hold('八折卡', 2, 20, { ustype: 2 })
  // 20 percent of 100.
  expect(reserveCard(id, payment)).toBe(20)
  expect(countUsable(ME, 2)).toBe(0)
  expect(() => reserveCard(id, { ...payment, use: 'order/2' })).toThrow()
  releaseCard('order/1')
  expect(countUsable(ME, 2)).toBe(1)
  reserveCard(id, payment)
  useUpCard('order/1')
  // useUpCard() has cleared heldBy, so this finds no card for the order and isuse stays 1.
  releaseCard('order/1')
  expect(countUsable(ME, 2)).toBe(0)
})
