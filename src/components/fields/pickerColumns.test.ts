import { expect, test } from 'vitest'
import { pickerColumns, timeParts, timeText } from './pickerColumns'

const START = '2024-02-10 09:30'
const END = '2026-12-31 23:59'

/** Columns: wanted time, nearest allowed time, first and last choice of the last column. */
test.each([
  ['2025-06-15 12:45', '2025-06-15 12:45', 0, 59],
  ['2020-01-01 00:00', '2024-02-10 09:30', 30, 59],
  ['2024-02-10 10:05', '2024-02-10 10:05', 0, 59],
  ['2030-01-01 00:00', '2026-01-01 00:00', 0, 59],
  ['2025-02-31 08:00', '2025-02-28 08:00', 0, 59],
  ['2025-06-15', '2025-06-15', 1, 30],
  ['2024-02-30', '2024-02-29', 10, 29],
  ['2024-01-05', '2024-02-10', 10, 29],
])('%s becomes %s', (wanted, nearest, first, last) => {
  const parts = timeParts(wanted).slice(0, wanted.includes(':') ? 5 : 3)
  const { value, columns } = pickerColumns(parts, timeParts(START), timeParts(END))
  expect(timeText(value)).toBe(nearest)
  expect(columns.at(-1)!.map((choice) => choice.value)).toEqual(
    Array.from({ length: last - first + 1 }, (_, index) => first + index),
  )
})
