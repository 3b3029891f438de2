/*
 * Runs the sale rules on tables of cases, mostly built by spreading over a few base records, so
 * that a case names only the fields that differ. For the seller's side, the actions and notes are
 * joined into one string, which checks their order as well as their presence. No service or store
 * is involved, because the rules depend only on the record that they are given.
 */
import { expect, test } from 'vitest'
import { progressOf, saleState, sellerSide, sellerStamp } from './goodsRules'
import type { OwnGoods } from './marketRecord'

// Being sold outranks being expired, which outranks not being listed. Here `isexpire` is a flag,
// unlike in the seller's own list.
test.each([
  [{ status: 0, ischeck: 1, isexpire: 0 }, undefined],
  [{ status: 0, ischeck: 1, isexpire: 1 }, '已过期'],
  [{ status: 0, ischeck: 0, isexpire: 0 }, '未上架'],
  [{ status: 0, ischeck: 3, isexpire: 1 }, '已过期'],
  [{ status: 1, ischeck: 1, isexpire: 1 }, '已售出'],
])('the sale state of %o is %s', (goods, state) => expect(saleState(goods)).toBe(state))

test('the progress of a draw never exceeds 100%', () => {
  expect(progressOf({ paystats: 3, amount: 10 })).toBe(30)
  // 1999 of 2000 is 99.95%, which is rounded down, so 100 only appears once the minimum is
  // reached.
  expect(progressOf({ paystats: 1999, amount: 2000 })).toBe(99)
  expect(progressOf({ paystats: 15, amount: 10 })).toBe(100)
})

/**
 * `isexpire` counts days left here. `optype` is missing, so the rules for draws and auctions only
 * apply where a case sets it.
 */
const FRESH = { status: 0, ischeck: 1, isexpire: 5, joinstats: 0, amount: 10, paystats: 0 }
const SOLD = { ...FRESH, status: 1, buyerid: 7, refundstatus: 0, shipstatus: 0, isgysite: 0 }
const PARCEL = { express: { express: '顺丰', expressco: 'shunfeng', trackno: 'SF100' } }
/**
 * A draw that ended with 3 of 10 yuan: below its minimum, but with buyers, so the seller has to
 * decide.
 */
const SHORT = { ...FRESH, optype: 1, isexpire: 0, paystats: 3, isreject: 0 } as const

test.each<[string, Partial<OwnGoods>, string]>([
  ['that are listed', FRESH, 'refresh edit takeDown'],
  ['in review', { ...FRESH, ischeck: 0 }, 'edit'],
  ['that were taken down', { ...FRESH, ischeck: 3 }, 'edit'],
  ['with a bid', { ...FRESH, optype: 2, joinstats: 1 }, 'refresh'],
  ['that are sold', SOLD, 'again ship chat'],
  ['that are paid out', { ...SOLD, ...PARCEL, shipstatus: 2 }, 'again ship wallet chat'],
  ['that were handed over in person', { ...SOLD, shipstatus: 2 }, 'again wallet chat'],
  [
    'whose proceeds went to charity',
    { ...SOLD, ...PARCEL, shipstatus: 2, isgysite: 1 },
    'again ship chat 已转入公益',
  ],
  ['with a refund request', { ...SOLD, refundstatus: 1 }, 'refund chat'],
  ['with a refund in progress', { ...SOLD, refundstatus: 2 }, 'chat 退款中'],
  ['that were refunded', { ...SOLD, refundstatus: 3 }, 'chat 已退款'],
  ['in a draw below its minimum', SHORT, 'refuse agree'],
  ['in a draw that is still open', { ...SHORT, isexpire: 1 }, ''],
  ['in a refused draw', { ...SHORT, isreject: 1 }, 'edit takeDown 已拒绝'],
])('the seller of goods %s sees: %s', (_, goods, expected) => {
  // The cast admits partial records. A missing `express` counts as no waybill, which hides `ship`
  // once the goods are received.
  const { actions, notes } = sellerSide(goods as OwnGoods)
  expect([...actions, ...notes].join(' ')).toBe(expected)
})

// With `isexpire` 0 a sale still runs; only negative values are over. Goods taken down keep that
// stamp even after their end.
test.each<[Partial<OwnGoods>, string]>([
  [{ ...FRESH, optype: 2 }, '出售中'],
  [{ ...FRESH, optype: 2, isexpire: 0 }, '出售中'],
  [{ ...FRESH, optype: 2, isexpire: -1 }, '已过期'],
  [{ ...FRESH, optype: 2, isexpire: -1, ischeck: 3 }, '已下架'],
  // Goods with a fixed price don't expire.
  [{ ...FRESH, optype: 0, isexpire: -1 }, '出售中'],
  [{ ...SOLD, optype: 2, isexpire: -1 }, '已售出'],
])('the stamp on %o is %s', (goods, state) =>
  expect(sellerStamp(goods as OwnGoods).state).toBe(state),
)
