import { expect, test } from 'vitest'
import { payAgainBy } from './payAgain'

test.each([
  [0, 'alipaygs', ['provider']],
  [0, 'transfer', ['transfer', 'provider']],
  [0, 'prjpay', ['station']],
  [-1, 'transfer', []],
  [1, 'alipaygs', []],
  [4, 'transfer', []],
])('an order in state %i by %s can be paid by %j', (status, channel, ways) => {
  expect(payAgainBy({ status, channel })).toEqual(ways)
})
