import { expect, test } from 'vitest'
import { maskPhone, maskText } from './mask'

test.each([
  ['13800000001', '1380****001', '1380****01'],
  ['110101199003078515', '110101******078515', '110101******78515'],
  ['小满', '小*', '小*'],
  ['四字名字', '四字**', '四字**'],
  ['满', '满*', '满*'],
  ['', '', ''],
  [undefined, '', ''],
])('%s is shown as %s, or as %s if it is an account', (text, masked, account) => {
  expect(maskText(text)).toBe(masked)
  expect(maskText(text, true)).toBe(account)
})

test('a phone number keeps its first three and last four digits', () => {
  expect(maskPhone('13800000001')).toBe('138****0001')
})
