/** Columns of a picker for a day or a minute within a range. */

export interface PickerColumn {
  text: string
  value: number
}

const LETTERS = ['年', '月', '日', '时', '分']
const FIRST = [0, 1, 1, 0, 0]

/** Splits `2049-12-31 23:59` into its numbers. A day without a time begins at midnight. */
export function timeParts(text: string): number[] {
  const [year = 0, month = 1, day = 1, hour = 0, minute = 0] = (text.match(/\d+/g) ?? []).map(
    Number,
  )
  return [year, month, day, hour, minute]
}

/** Joins the numbers again. Three numbers are a day without a time. */
export function timeText(parts: readonly number[]): string {
  const [year, month, day, hour, minute] = parts.map((part) => String(part).padStart(2, '0'))
  return `${year}-${month}-${day}${hour === undefined ? '' : ` ${hour}:${minute}`}`
}

const last = (unit: number, [year = 0, month = 1]: readonly number[]) =>
  [9999, 12, new Date(year, month, 0).getDate(), 23, 59][unit]!

/**
 * Returns the allowed time nearest to the wanted one, and the choices of each column. These depend on the columns
 * before it.
 */
export function pickerColumns(wanted: readonly number[], start: number[], end: number[]) {
  const value: number[] = []
  const columns: PickerColumn[][] = []
  let atStart = true
  let atEnd = true
  wanted.forEach((part, unit) => {
    const from = atStart ? start[unit]! : FIRST[unit]!
    const to = Math.max(from, atEnd ? end[unit]! : last(unit, value))
    const chosen = Math.min(Math.max(part, from), to)
    value.push(chosen)
    columns.push(
      Array.from({ length: to - from + 1 }, (_, index) => ({
        text: `${String(from + index).padStart(2, '0')}${LETTERS[unit]}`,
        value: from + index,
      })),
    )
    atStart &&= chosen === start[unit]
    atEnd &&= chosen === end[unit]
  })
  return { value, columns }
}
