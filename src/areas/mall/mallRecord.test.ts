import { expect, test } from 'vitest'
import { freightOf } from './mallRecord'

const PAID = { postage: 6, remtepostage: 15 }
const FREE = { postage: 0, remtepostage: 0 }

test.each([
  ['a normal region', PAID, '110000', false, 6],
  ['a remote region', PAID, '650000', true, 15],
  ['an address without a region', PAID, undefined, false, undefined],
  ['free delivery without a region', FREE, undefined, false, 0],
])('the postage: %s', (_, goods, region, isRemote, postage) => {
  expect(freightOf(goods, region, isRemote)).toBe(postage)
})
