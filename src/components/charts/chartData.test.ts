/*
 * Checks axis labels, and the rounded end and interval of an axis.
 */
import { expect, test } from 'vitest'
import { axisLabel, axisScale, type AxisUnit } from './chartData'

test.each<[AxisUnit, number, string]>([
  ['yuan', 5000, '5000元'],
  ['yuan', 25000, '2.5万'],
  ['number', 5000, '5000'],
])('an axis in %s shows %d as %s', (unit, value, label) => {
  expect(axisLabel(value, unit)).toBe(label)
})

// For 20431, a fifth is 4086.2, which rounds up to 5000; five intervals reach 25000.
test.each([
  [0, 1, 1],
  [0.35, 0.4, 0.1],
  [10, 10, 2],
  [20431, 25000, 5000],
])('an axis for values up to %d ends at %d with an interval of %d', (highest, max, interval) =>
  expect(axisScale(highest)).toEqual({ max, interval }),
)
