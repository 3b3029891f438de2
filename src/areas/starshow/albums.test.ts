import { expect, test } from 'vitest'
import { percentOf } from './albums'

test.each([
  [1, 8, 13],
  [300, 200, 100],
  [5, 0, 100],
  [0, 0, 0],
])('%d of %d copies are %d percent', (ssize, nsize, percent) =>
  expect(percentOf({ ssize, nsize })).toBe(percent),
)
