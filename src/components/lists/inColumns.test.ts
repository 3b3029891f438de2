import { expect, test } from 'vitest'
import type { PictureSize } from '@/state/configSrv'
import { inColumns } from './inColumns'

const square = { width: 100, height: 100 }
const tall = { width: 100, height: 250 }
const flat = { width: 300, height: 100 }

const cases: [name: string, sizes: PictureSize[], left: number[], right: number[]][] = [
  ['nothing', [], [], []],
  ['the first card on the left, the next beside it', [square, square], [0], [1]],
  ['each under the shorter column', [tall, square, flat, square, flat], [0], [1, 2, 3, 4]],
  ['by the shape, not by the pixels', [{ width: 1000, height: 1000 }, tall, flat], [0, 2], [1]],
]

test.each(cases)('%s', (_, sizes, left, right) => {
  const columns = inColumns(sizes)
  expect(columns.map((column) => column.map(({ index }) => index))).toEqual([left, right])
})

test('three columns fill in the same way', () => {
  const columns = inColumns([square, tall, flat, square, flat], { count: 3 })
  expect(columns.map((column) => column.map(({ index }) => index))).toEqual([[0, 4], [1], [2, 3]])
})
