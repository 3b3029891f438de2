import { expect, test } from 'vitest'
import type { OrderRecord } from './orderRecord'
import { refundStep } from './refunds'

test.each([
  [1, 1, 'alipay', 'ask'],
  [1, 0, 'alipay', undefined],
  [4, 1, 'alipay', 'withdraw'],
  // Staff review a transfer, not a refund request.
  [4, 1, 'transfer', undefined],
  [0, 1, 'alipay', undefined],
  [2, 1, 'alipay', undefined],
  [-1, 1, 'alipay', undefined],
])('status %i, isrefunds %i, channel %s: a buyer can %s', (status, isrefunds, channel, step) => {
  expect(refundStep({ status, isrefunds, channel } as OrderRecord)).toBe(step)
})

test.each([
  [1, 0, 'ask'],
  [1, 1, undefined],
  [4, 1, 'withdraw'],
])('status %i, wish in review state %i: a buyer can %s', (status, ischeck, step) => {
  expect(refundStep({ status, channel: 'alipay', wish: { ischeck } } as OrderRecord)).toBe(step)
})
