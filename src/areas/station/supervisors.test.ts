import { beforeEach, expect, test, vi } from 'vitest'
import { feeRate, payoutPlan } from './payout'
import { creditText } from './supervisors'

test.each([
  [{ zmscore: 700, iszmchk: 1, zmattchs: 1 }, true, '700'],
  [{ zmscore: 700, iszmchk: 1, zmattchs: 1 }, false, '***'],
  [{ zmscore: 700, iszmchk: 0, zmattchs: 1 }, true, '重新认证'],
  [{ zmscore: 0, iszmchk: 0, zmattchs: 1 }, true, '待审核'],
  [{ zmscore: 0, iszmchk: 0, zmattchs: '/upfile/zhima/1.mp4' }, true, '待审核'],
  [{ zmscore: 0, iszmchk: 0, zmattchs: 0 }, true, '未认证'],
  [{ zmscore: 0, iszmchk: 0, zmattchs: '0' }, true, '未认证'],
])('credit state %o, shown in full: %s, has the text %s', (member, mayKnow, text) => {
  expect(creditText(member, mayKnow)).toBe(text)
})

const noon = (day: number) => Date.UTC(2026, 4, day, 4) / 1000

// Days of another year are shown with their year.
beforeEach(() => vi.useFakeTimers({ now: noon(1) * 1000 }))

test.each([
  ['is under review by staff', 0, 1, 3, 2, '（审核中）', '05-03 23:59'],
  ['was approved too late', 0, 4, 3, 5, '（审核延期）', '05-03 23:59'],
  ['is under review by supervisors', 3, 1, 3, 2, '', '05-03 23:59'],
  ['has exceeded the time for supervisors', 3, 1, 3, 4, '（审核未处理已延期）', '待定日期'],
  ['has been paid', 1, 1, 3, 4, '', '05-03 23:59'],
])('the payout day of a withdrawal that %s', (_, status, from, due, today, note, day) => {
  const withdrawal = { status, stime: noon(from), dotime: noon(due) }
  expect(payoutPlan(withdrawal, noon(today))).toEqual({ note, day })
})

test('a fee is formatted as a percentage', () => {
  expect([0, -1, 0.006].map(feeRate)).toEqual(['0', '0', '0.60%'])
})
