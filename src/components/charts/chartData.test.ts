import { expect, test } from 'vitest'
import { axisLabel, axisScale, type AxisUnit } from './chartData'

test.each<[AxisUnit, number, string]>([
  ['yuan', 123456, '12.3456万'],
  ['yuan', 100000, '100000元'],
  ['yuan', 500000000, '50000万'],
  ['yuan', 2000000000, '20亿'],
  ['number', 99.6, '100'],
  ['number', 2000000000, '20亿'],
  ['album', 123456, '12.3456w'],
  ['album', 2000000000, '200000w'],
  ['album', 99999.6, '100000'],
])('an axis in %s writes %d as %s', (unit, value, label) => {
  expect(axisLabel(value, unit)).toBe(label)
})

test.each([
  [0, 1, 1],
  [0.35, 0.4, 0.1],
  [10, 10, 2],
  [20431, 25000, 5000],
])('an axis with room for %d ends at %d and has a mark each %d', (highest, max, interval) =>
  expect(axisScale(highest)).toEqual({ max, interval }),
)
