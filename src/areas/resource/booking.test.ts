import { expect, test } from 'vitest'
import {
  bookingObstacle,
  daysObstacle,
  daysOf,
  isSelectedDays,
  pickDay,
  selectedDays,
} from './booking'

test('taps select a day, extend it to a span, and deselect it', () => {
  const taps = [20260510, 20260505, 20260520, 20260512, 20260520, 20260505]
  let chosen: number[] = []
  const steps = taps.map((day) => (chosen = pickDay(chosen, day)))
  expect(steps).toEqual([
    [20260510],
    [20260505, 20260510],
    [20260505, 20260520],
    [20260505, 20260520],
    [20260505],
    [],
  ])
})

test('deselecting the first day of a span keeps the last one', () => {
  expect(pickDay([20260505, 20260510], 20260505)).toEqual([20260510])
})

test.each([
  [20260531, undefined, '2026/05/31~2026/05/31', '2026/05/31', 1],
  [20260531, 20260601, '2026/05/31~2026/06/01', '2026/05/31~2026/06/01', 2],
  [20271230, 20280301, '2027/12/30~2028/03/01', '2027/12/30~2028/03/01', 63],
])('formats %i to %s', (first, last, select, symds, value) => {
  expect(selectedDays(first, last)).toEqual({ select, symds, value })
})

test.each(['', '2026/05/31', '2026/05/31~', '2026/06/01~2026/05/31', '2026-05-01~2026-05-02'])(
  '"%s" is not a span',
  (text) => expect(daysOf(text)).toEqual([]),
)

test('only the result of a placement calendar is accepted', () => {
  expect(isSelectedDays(selectedDays(20260531))).toBe(true)
  for (const other of [null, '20260531', 20260531, { select: '' }, [20260531]]) {
    expect(isSelectedDays(other)).toBe(false)
  }
})

const span = '2026/05/31~2026/06/01'
test.each([
  ['', 0, 0, '请选择日期'],
  [span, 1, 0, undefined],
  ['2026/05/31~2027/05/31', 1, 0, undefined],
  ['2026/05/31~2036/05/31', 1, 0, '一次最多预订366天'],
  [span, 0, 0, '该资源最低1份起预定.'],
  [span, 1.5, 0, '该资源最低1份起预定.'],
  [span, 3, 5, '该资源最低5份起预定.'],
  [span, 5, 5, undefined],
])('booking %s, quantity %d, minimum %d: %s', (reserve, nums, minsize, obstacle) => {
  expect(bookingObstacle({ reserve, nums }, { minsize, iscdate: 0 })).toBe(obstacle)
})

test.each([
  ['2026/05/30~2026/05/30', '投放时间已过'],
  ['2026/04/28~2026/06/02', '投放时间已过'],
  ['2026/05/31~2026/06/01', undefined],
  ['2026/05/31~2026/06/03', '投放时间已被预订'],
  ['2028/05/31~2028/05/31', undefined],
])('on May 30, with June 2 already booked, %s: %s', (reserve, obstacle) => {
  const months = [
    { title: '', week: 0, list: [{ symd: '20260530', istoday: 1 }, { symd: '20260531' }] },
    { title: '', week: 0, list: [{ symd: '20260601' }, { symd: '20260602', isreserve: 2 }] },
  ]
  expect(daysObstacle(reserve, months)).toBe(obstacle)
})

test('a placement that is booked by days only has no minimum quantity', () => {
  expect(bookingObstacle({ reserve: span, nums: 1 }, { minsize: 5, iscdate: 1 })).toBeUndefined()
})
