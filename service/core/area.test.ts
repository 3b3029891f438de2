import { expect, test } from 'vitest'
import { entryOf, moneyOf, number, Refusal, rowsOf, timeOf, uploadsOf, wordsOf } from './area'

const FOODS = { 1: '猫粮' }

test.each<[string, unknown, unknown]>([
  ['a leap day', timeOf('2028-02-29 08:00'), Date.UTC(2028, 1, 29) / 1000],
  ['whole cents', moneyOf('12.50'), 12.5],
  ['no endless number', number('1e999'), 0],
  ['no number that is too large for any sum', number(1e308), 0],
  ['a key of a table', entryOf(FOODS, 1), '猫粮'],
  ['no key that every object has', entryOf(FOODS, 'constructor'), undefined],
  ['as many emoticons as a field takes', wordsOf(` ${'🌻'.repeat(500)}\n`), '🌻'.repeat(500)],
  ['records alone', rowsOf([null, { id: 1 }, 7]), [{}, { id: 1 }, {}]],
])('of what a phone sends remains %s', (_, narrowed, expected) => {
  expect(narrowed).toEqual(expected)
})

test.each<[string, () => unknown]>([
  ['the 31st of February', () => timeOf('2027-02-31 08:00')],
  ['a 13th month', () => timeOf('2027-13-01 08:00')],
  ['parts of a cent', () => moneyOf(0.015)],
  ['an endless sum', () => moneyOf('9'.repeat(20))],
  ['a text that no field takes', () => wordsOf('字'.repeat(501))],
  ['a picture from elsewhere', () => uploadsOf(['/upfile/a.png', 'https://evil.example/a.png'])],
])('%s is refused', (_, narrow) => {
  expect(narrow).toThrow(Refusal)
})
