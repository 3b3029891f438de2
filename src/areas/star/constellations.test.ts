import { expect, test } from 'vitest'
import { constellationOf } from './constellations'

test.each([
  ['2000-01-19', 1],
  ['2000-01-20', 2],
  ['2000-11-30', 12],
  ['2000-12-21', 12],
  ['2000-12-22', 1],
])('a birthday on %s belongs to constellation %i', (birthday, constellation) => {
  expect(constellationOf(birthday)).toBe(constellation)
})
