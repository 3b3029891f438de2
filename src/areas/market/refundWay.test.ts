import { expect, test } from 'vitest'
import type { OrderRecord } from '@/areas/order/orderRecord'
import { refundWays } from './refundWay'

const PAID = { status: 1, shipstatus: 0, isrefunds: 1, isoptype: 0 }

test.each<[string, Partial<OrderRecord>, string]>([
  ['paid', PAID, 'ask'],
  ['shipped', { ...PAID, shipstatus: 1 }, 'ask'],
  ['received', { ...PAID, shipstatus: 2 }, ''],
  ['a share of a draw', { ...PAID, isoptype: 1 }, 'direct'],
  ['a losing bid', { ...PAID, isoptype: 2 }, 'direct'],
  ['the leading bid', { ...PAID, isoptype: 2, isrefunds: 0 }, ''],
  ['in a refund', { ...PAID, status: 3, eventid: 7 }, 'progress'],
  [
    'a share of a draw in a refund',
    { ...PAID, isoptype: 1, status: 3, eventid: 7 },
    'progress direct',
  ],
  ['refunded', { ...PAID, status: 2 }, ''],
  ['unpaid', { ...PAID, status: 0 }, ''],
  ['closed', { ...PAID, status: -1 }, ''],
])('the refund buttons of an order that is %s', (_, order, ways) =>
  expect(refundWays(order as OrderRecord).join(' ')).toBe(ways),
)
