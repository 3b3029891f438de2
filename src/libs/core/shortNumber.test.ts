import { expect, test } from 'vitest'
import { shortNumber, type NumberForm } from './shortNumber'

test.each<[NumberForm, number | undefined, string]>([
  ['count', 9999, '9999'],
  ['count', 10_000, '1万'],
  ['count', 12_345, '1.2万'],
  ['readers', 10_000, '1.0万'],
  ['power', 875.5, '875.5'],
  ['power', 10_000, '1.00w+'],
  ['power', 123_456, '12.35w+'],
  ['average', 100_000, '100000'],
  ['average', 123_456, '12.35w'],
  ['support', 5000, '5000.00'],
  ['support', 12_345, '1.23w'],
  ['point', 99_999.6, '100000'],
  ['point', 2_500_000, '250.00万'],
  ['mean', undefined, '-'],
  ['mean', 100_000, '100000.00'],
  ['mean', 100_001, '10.00万'],
  ['mean', 1_500_000_000, '15.00亿'],
  ['axis', 0.6000000000000001, '0.6'],
])('as %s %d is written %s', (form, value, text) => expect(shortNumber(value, form)).toBe(text))
