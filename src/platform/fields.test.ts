import { expect, test } from 'vitest'
import { composing } from './fields'

const SUM = 'inputmode="decimal"'
const NUMBER = 'type="tel"'

test.each([
  [SUM, '12,5', '12.5'],
  [SUM, '12。5', '12.5'],
  [SUM, '¥1,250.50', '¥1250.50'],
  [SUM, '１，２５０．５０', '1250.50'],
  ['role="spinbutton" inputmode="numeric"', '12,5', '12.5'],
  [NUMBER, ' 138-0000 0001', '13800000001'],
  [NUMBER, '１３８０００００００１', '13800000001'],
  [NUMBER, '\u202d+86 138 0000 0001\u202c', '+8613800000001'],
  // A count has no decimals, and text fields are never changed.
  ['type="tel" inputmode="numeric"', '1,250', '1,250'],
  ['', '好, 12,5', '好, 12,5'],
])('a field with %s changes %j to %j', (kind, typed, taken) => {
  document.body.innerHTML = `<input ${kind}>`
  const field = document.querySelector('input')!
  field.value = typed
  field.dispatchEvent(new InputEvent('input'))
  expect(field.value).toBe(taken)
})

test.each([
  ['12,50', '12.50'],
  ['1,250', '1250'],
  ['1,250,000.5', '1250000.5'],
  // A typed point is always a decimal point.
  ['1.250', '1.250'],
])('an amount typed as %s becomes %s', (keys, taken) => {
  document.body.innerHTML = `<input ${SUM}>`
  const field = document.querySelector('input')!
  for (const key of keys) {
    field.value += key
    field.dispatchEvent(new InputEvent('input'))
  }
  expect(field.value).toBe(taken)
})

test.each([
  ['.5', '0.5'],
  ['1.', '1'],
  ['.', ''],
  ['-', ''],
  ['1.50', '1.50'],
])('an amount that is left as %j becomes %j', (typed, taken) => {
  document.body.innerHTML = `<input ${SUM}>`
  const field = document.querySelector('input')!
  field.value = typed
  let reported = typed
  field.oninput = () => (reported = field.value)
  field.dispatchEvent(new Event('change'))
  expect(reported).toBe(taken)
})

test('a composition has ended if its field has disappeared and the user enters another one', () => {
  document.body.innerHTML = '<input>'
  const field = document.querySelector('input')!
  field.dispatchEvent(new CompositionEvent('compositionstart', { bubbles: true }))
  field.remove()
  expect(composing.value).toBe(true)
  document.body.dispatchEvent(new FocusEvent('focusin', { bubbles: true }))
  expect(composing.value).toBe(false)
})
