import { afterEach, expect, test } from 'vitest'
import { moveClock, now, resetClock } from '../../core/clock'
import { checkedIn, monthOf, streakOf, weekOf } from './checkIns'

afterEach(resetClock)
const goTo = (day: string) => moveClock((new Date(`${day}T12:00`).getTime() - now()) / 1000)

test.each([
  ['until today', ['20260302', '20260301', '20260228', '20260226'], 3],
  ['until yesterday', ['20260301', '20260228'], 2],
  ['yesterday missed', ['20260228', '20260227'], 0],
  ['none', [], 0],
])('check-ins in a row: %s', (_, days, streak) => {
  goTo('2026-03-02')
  expect(streakOf(days)).toBe(streak)
})

test('the week starts on Monday, also on Sundays and across months', () => {
  goTo('2026-03-01')
  const week = weekOf(checkedIn(2, 2))
  expect(week.map(({ md }) => md)).toEqual('02.23 02.24 02.25 02.26 02.27 02.28 03.01'.split(' '))
  expect(week.map(({ issign }) => issign)).toEqual([-1, -1, -1, -1, 1, 1, 0])
})

test.each([
  ['2026-02-10', 28, '20260201', '20260228'],
  ['2026-08-31', 42, '20260726', '20260905'],
])('the month of %s is padded to whole weeks that start on Sunday', (day, length, first, last) => {
  goTo(day)
  const month = monthOf(checkedIn(1, 1))
  expect([month.length, month[0]!.symd, month.at(-1)!.symd]).toEqual([length, first, last])
  const own = month.filter(({ disabled }) => !disabled)
  expect([own[0]!.day, own.filter(({ issign }) => issign).length]).toEqual([1, 1])
})
