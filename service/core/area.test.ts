/*
 * Tests the functions that narrow request values. The first table holds results that must be
 * returned, the second calls that must end in a `Refusal`.
 */
import { expect, test } from 'vitest'
import { entryOf, moneyOf, number, Refusal, rowsOf, timeOf, uploadsOf, typedText } from './area'

const FOODS = { 1: '猫粮' }

// These values are computed while the table is built, so a refusal here would stop the whole file
// from loading. 08:00 in Shanghai is midnight UTC, and `Date.UTC` counts months from 0, so 1 is
// February.
test.each<[string, unknown, unknown]>([
  ['a leap day', timeOf('2028-02-29 08:00'), Date.UTC(2028, 1, 29) / 1000],
  ['whole cents', moneyOf('12.50'), 12.5],
  ['0 for an infinite number', number('1e999'), 0],
  ['0 for a number larger than any amount', number(1e308), 0],
  ['the entry of a known key', entryOf(FOODS, 1), '猫粮'],
  ['nothing for an inherited key', entryOf(FOODS, 'constructor'), undefined],
  ['as many emojis as a field accepts', typedText(` ${'🌻'.repeat(500)}\n`), '🌻'.repeat(500)],
  ['only the records of a list', rowsOf([null, { id: 1 }, 7]), [{}, { id: 1 }, {}]],
])('narrowing returns %s', (_, narrowed, expected) => {
  expect(narrowed).toEqual(expected)
})

// Functions delay the calls until the test runs, where the throw can be caught. `0.015` fails for
// its third decimal, the 20 digits for the limit of eight before the point.
test.each<[string, () => unknown]>([
  ['the 31st of February', () => timeOf('2027-02-31 08:00')],
  ['a 13th month', () => timeOf('2027-13-01 08:00')],
  ['a fraction of a cent', () => moneyOf(0.015)],
  ['an amount with 20 digits', () => moneyOf('9'.repeat(20))],
  ['a text that is too long', () => typedText('字'.repeat(501))],
  ['a picture on another site', () => uploadsOf(['/upfile/a.png', 'https://evil.example/a.png'])],
])('%s is refused', (_, narrow) => {
  // Naming the class matters: a `RangeError` from an invalid date would not pass as a refusal.
  expect(narrow).toThrow(Refusal)
})
