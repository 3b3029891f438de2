import { expect, test } from 'vitest'
import { freightOf } from './mallRecord'

const PAID = { postage: 6, remtepostage: 15 }
const FREE = { postage: 0, remtepostage: 0 }

test.each([
  ['near', PAID, '110000', false, 6],
  ['far away', PAID, '650000', true, 15],
  ['an address without a region', PAID, undefined, false, undefined],
  ['free delivery, also without a region', FREE, undefined, false, 0],
])('the postage to a region: %s', (_, goods, region, isRemote, postage) => {
  expect(freightOf(goods, region, isRemote)).toBe(postage)
})
