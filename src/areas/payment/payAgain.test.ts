import { expect, test } from 'vitest'
import { payAgainBy } from './payAgain'

test.each([
  [0, 'alipaygs', 12, ['provider']],
  [0, 'transfer', 12, ['transfer', 'provider']],
  [0, 'prjpay', 12, ['station']],
  [-1, 'transfer', 12, []],
  [1, 'alipaygs', 12, []],
  [4, 'transfer', 12, []],
  [0, 'alipaygs', 13, []],
])('status %i, channel %s, kind %i: can be paid by %j', (status, channel, optype, ways) => {
  expect(payAgainBy({ status, channel, optype })).toEqual(ways)
})
