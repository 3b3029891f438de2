import { expect, test } from 'vitest'
import { cardObstacle, dayOf, isExcellent } from './posting'

const TIPS = '明天再来哟'

test.each([
  ['the first card is free', 0, 0, undefined, undefined],
  ['cards are filled without gaps', 1, 0, undefined, '请选择图片'],
  ['16 pictures make a post', 15, 16, undefined, undefined],
  ['a seventeenth has no room', 16, 16, undefined, '单次最多允许上传16张图片.'],
  ['the service may allow fewer', 5, 5, { each: 5, lnums: 9 }, '单次最多允许上传5张图片.'],
  ['two are left today', 1, 1, { lnums: 2, tips: TIPS }, undefined],
  ['and then none', 2, 2, { each: 16, lnums: 2, tips: TIPS }, TIPS],
])('%s', (_, card, filled, quota, obstacle) => {
  expect(cardObstacle(card, Array(filled).fill({}), quota)).toBe(obstacle)
})

test.each([
  [10_485_760, { Make: 'Canon' }, false],
  [10_485_761, { Make: 'Canon' }, true],
  [10_485_761, null, false],
])('a file of %i bytes by %j is of high quality: %s', (size, attribute, excellent) => {
  expect(isExcellent({ file: { path: '', size }, attribute })).toBe(excellent)
})

test('a picture has the day on which it was taken, as its camera writes it', () => {
  const DateTime = '2020:05:02 10:00:00'
  expect(dayOf({ attribute: { DateTime } }, '2026-12-23')).toBe('2020:05:02')
  expect(dayOf({ attribute: null }, '2026-12-23')).toBe('2026-12-23')
})
