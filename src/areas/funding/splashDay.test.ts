import { expect, test } from 'vitest'
import { closingTime } from './splashDay'

test.each([
  [20270107, '2027-01-06 15:30'],
  [20270101, '2026-12-31 15:30'],
  ['20280301', '2028-02-29 15:30'],
  ['2027-05-01', '2027-04-30 15:30'],
])('the day %s can be supported until %s', (day, closes) => {
  expect(closingTime(day)).toBe(closes)
})
