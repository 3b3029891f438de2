import { expect, test } from 'vitest'
import { cardObstacle, dayOf, isExcellent } from './posting'

const TIPS = '明天再来哟'

test.each([
  ['the first card accepts a picture', 0, 0, undefined, undefined],
  ['cards must be filled without gaps', 1, 0, undefined, '请选择图片'],
  ['a post can have 16 pictures', 15, 16, undefined, undefined],
  ['a seventeenth picture is refused', 16, 16, undefined, '单次最多允许上传16张图片.'],
  ['the service can set a lower limit', 5, 5, { each: 5, lnums: 9 }, '单次最多允许上传5张图片.'],
  ['the second of two pictures left today is accepted', 1, 1, { lnums: 2, tips: TIPS }, undefined],
  ['a picture above the daily limit is refused', 2, 2, { each: 16, lnums: 2, tips: TIPS }, TIPS],
  ['the daily limit also holds without a message', 0, 0, { lnums: 0 }, '今天不能再上传图片了'],
])('%s', (_, card, filled, quota, obstacle) => {
  expect(cardObstacle(card, Array(filled).fill({}), quota)).toBe(obstacle)
})

test.each([
  [10_485_760, { Make: 'Canon' }, false],
  [10_485_761, { Make: 'Canon' }, true],
  [10_485_761, null, false],
])('high quality of a file with %i bytes and camera %j: %s', (size, attribute, excellent) => {
  expect(isExcellent({ file: { path: '', size }, attribute })).toBe(excellent)
})

test('a picture shows the day from its camera data, or else today', () => {
  const DateTime = '2020:05:02 10:00:00'
  expect(dayOf({ attribute: { DateTime } }, '2026-12-23')).toBe('2020:05:02')
  expect(dayOf({ attribute: null }, '2026-12-23')).toBe('2026-12-23')
})
