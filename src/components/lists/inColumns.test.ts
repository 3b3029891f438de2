import { expect, test } from 'vitest'
import type { PictureSize } from '@/state/configSrv'
import { inColumns } from './inColumns'

const square = { width: 100, height: 100 }
const tall = { width: 100, height: 250 }
const flat = { width: 300, height: 100 }

const cases: [name: string, sizes: PictureSize[], left: number[], right: number[]][] = [
  ['an empty list', [], [], []],
  ['the first card goes left, the next one right', [square, square], [0], [1]],
  ['each card goes to the shorter column', [tall, square, flat, square, flat], [0], [1, 2, 3, 4]],
  [
    'by the ratio of a picture, not its pixels',
    [{ width: 1000, height: 1000 }, tall, flat],
    [0, 2],
    [1],
  ],
]

test.each(cases)('%s', (_, sizes, left, right) => {
  const columns = inColumns(sizes)
  expect(columns.map((column) => column.map(({ index }) => index))).toEqual([left, right])
})

test('three columns are filled in the same way', () => {
  const columns = inColumns([square, tall, flat, square, flat], { count: 3 })
  expect(columns.map((column) => column.map(({ index }) => index))).toEqual([[0, 4], [1], [2, 3]])
})
