import { expect, test } from 'vitest'
import { donationOf, weightText, type FoodConfig } from './petFoodRecord'

test.each([
  [99_999, '99999g'],
  [100_000, '100kg'],
  [100_499, '100kg'],
  [100_500, '101kg'],
])('%i grams are shown as %s', (grams, text) => {
  expect(weightText(grams)).toBe(text)
})

test.each([
  [48, 5, { added: 9.6, total: 57.6, points: 115 }],
  [10, 3, { added: 3.33, total: 13.33, points: 27 }],
])('the platform adds one yuan to ¥%d for each ¥%d', (amount, fratio, brings) => {
  expect(donationOf(amount, { fratio, sratio: 2 } as FoodConfig)).toEqual(brings)
})
