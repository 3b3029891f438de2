import { expect, test } from 'vitest'
import { toLines, toSlices } from './ledgerCharts'

const projects = Array.from({ length: 8 }, (_, index) => ({
  id: index + 1,
  name: `P${index + 1}`,
  color: `#${index + 1}`,
}))
const rows = (...amounts: [projectid: number, data: number][]) =>
  amounts.map(([projectid, data]) => ({ projectid, data }))
const all = rows([1, 9], [2, -8], [3, 7], [4, 6], [5, 5], [6, 4], [7, -0.1], [8, -0.2])

test.each([
  ['six projects have a slice each, the others share one', all, [9, 8, 7, 6, 5, 4, 0.3], '#7'],
  [
    'a row of an unknown project counts for the limit',
    [...rows([99, 9]), ...all.slice(1)],
    [8, 7, 6, 5, 4, 0.3],
    '#7',
  ],
  [
    'no shared slice if the other projects are unknown',
    [...all.slice(0, 6), ...rows([99, 3])],
    [9, 8, 7, 6, 5, 4],
    '#6',
  ],
])('%s', (_, given, data, color) => {
  const slices = toSlices(given, projects)
  expect(slices.map((slice) => slice.data)).toEqual(data)
  expect(slices.at(-1)!.color).toBe(color)
})

test('lines have an amount for each day, and projects without a slice share a line', () => {
  const slices = toSlices(all, projects)
  const days = { symd: '20260130', eymd: '20260202' }
  const { categories, series } = toLines(
    [
      { symd: '20260131', projectid: 2, data: -5 },
      { symd: '20260201', projectid: 7, data: 0.1 },
      { symd: '20260201', projectid: 8, data: -0.2 },
      { symd: '20260203', projectid: 1, data: 7 },
    ],
    slices,
    days,
  )
  expect(categories).toEqual(['01.30', '01.31', '02.01', '02.02'])
  expect(series.map(({ id }) => id)).toEqual([0, 1, 2, 3, 4, 5, 6])
  expect(series[0]!.data).toEqual([0, 0, 0.3, 0])
  expect(series[2]!.data).toEqual([0, 5, 0, 0])
  expect(toLines([], [], { symd: '20260202', eymd: '20260130' }).categories).toEqual(['02.02'])
})
