import { expect, test } from 'vitest'
import type { OrderRecord } from '@/areas/order/orderRecord'
import { refundWay } from './refundWay'

const PAID = { status: 1, shipstatus: 0, isrefunds: 1, isoptype: 0 }

test.each<[string, Partial<OrderRecord>, string | undefined]>([
  ['paid', PAID, 'ask'],
  ['shipped', { ...PAID, shipstatus: 1 }, 'ask'],
  ['received', { ...PAID, shipstatus: 2 }, undefined],
  ['a share of a draw', { ...PAID, isoptype: 1 }, 'direct'],
  ['a losing bid', { ...PAID, isoptype: 2 }, 'direct'],
  ['the leading bid', { ...PAID, isoptype: 2, isrefunds: 0 }, undefined],
  ['in a refund', { ...PAID, status: 3, eventid: 7 }, 'progress'],
  ['refunded', { ...PAID, status: 2 }, undefined],
  ['unpaid', { ...PAID, status: 0 }, undefined],
  ['closed', { ...PAID, status: -1 }, undefined],
])('the refund button of an order that is %s', (_, order, way) =>
  expect(refundWay(order as OrderRecord)).toBe(way),
)
