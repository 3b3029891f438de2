import { expect, test } from 'vitest'
import { shortNumber } from './shortNumber'

test.each([
  [undefined, '0'],
  [0.6000000000000001, '0.6'],
  [875.5, '875.5'],
  [9999, '9999'],
  [10_000, '1万'],
  [12_345, '1.23万'],
  [2_500_000, '250万'],
  [1_520_000_000, '15.2亿'],
])('%d is shown as %s', (value, text) => expect(shortNumber(value)).toBe(text))
