import { describe, expect, it, test } from 'vitest'
import {
  addMoney,
  cardDeduction,
  formatPrice,
  priceText,
  timesMoney,
  toCents,
  type DiscountCard,
} from './money'

test.each([
  ['3', '3.00'],
  [2.345, '2.35'],
  [1.005, '1.01'],
  [0.1 + 0.2, '0.30'],
  [12.3, '12.30'],
  ['1e-7', '0.00'],
  [99999.995, '100000.00'],
  [-1.005, '-1.00'],
  [undefined, '--'],
])('%s is written as %s', (value, text) => expect(formatPrice(value)).toBe(text))

test.each([
  [4800, '¥4,800'],
  ['14400.00', '¥14,400'],
  [1234567.8, '¥1,234,567.80'],
  [0.2, '¥0.20'],
  [999.995, '¥1,000'],
  [-1250, '-¥1,250'],
  [null, '¥--'],
  // The user has only begun to type.
  ['.', '¥--'],
  ['-', '¥--'],
])('%s is shown as %s', (value, text) => expect(priceText(value)).toBe(text))

test('a price that is not a number throws', () => {
  expect(() => formatPrice('free')).toThrow('parameter error')
})

test('sums of numbers and texts are exact to the cent', () => {
  expect(addMoney(0.1, '0.2', 19.99)).toBe(20.29)
  expect(timesMoney('0.07', 3)).toBe(0.21)
  expect(toCents(1.15) + toCents(2.3)).toBe(345)
})

test('a sum with a missing amount is unknown', () => {
  const missing = undefined as unknown as number
  expect(formatPrice(addMoney(5, timesMoney(missing, 2)))).toBe('--')
})

describe('a discount card', () => {
  const card = (part: Partial<DiscountCard>): DiscountCard => ({
    id: 1,
    ostype: 2,
    ratio: 15,
    ...part,
  })

  it.each([
    ['deducts a percentage', 100, card({ mamount: 0 }), 15],
    ['deducts no more than its limit', 100, card({ mamount: 10 }), 10],
    ['never deducts more than the price', 100, card({ ratio: 150 }), 100],
    ['deducts a fixed amount', 20, card({ ostype: 1, ratio: 8 }), 8],
    ['deducts no fixed amount above the price', 5, card({ ostype: 1, ratio: 8 }), 5],
    ['of an unknown kind does nothing', 100, card({ ostype: 3 }), 0],
    ['without an id does nothing', 100, card({ id: 0 }), 0],
  ])('%s', (_, amount, given, off) => {
    expect(cardDeduction(amount, given)).toBe(off)
  })
})
