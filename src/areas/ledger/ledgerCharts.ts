import { addMoney, dateStr, formatDate } from '@/libs/core'

/** Chart data: amounts of a date range, by project and by day. */

/** Income minus expenses of a project. */
export interface ProjectAmount {
  projectid: number
  data: number
}

export interface DayAmount extends ProjectAmount {
  symd: string
}

export interface Slice {
  /** Project id; 0 for the slice that sums up the other projects. */
  id: number
  name: string
  color: string
  data: number
}

export interface Line extends Omit<Slice, 'data'> {
  /** One amount per day. */
  data: number[]
}

/** Number of projects with a slice of their own. */
const NAMED = 6
const OTHERS = 0

export function toSlices(
  rows: readonly ProjectAmount[],
  projects: readonly Omit<Slice, 'data'>[],
): Slice[] {
  // Rows of unknown projects still count for the limit: later rows do not move up.
  const slices = rows.map(({ projectid, data }) => {
    const project = projects.find(({ id }) => id === projectid)
    if (!project) return undefined
    const { id, name, color } = project
    return { id, name, color, data: Math.abs(data) }
  })
  const known = (part: typeof slices) => part.filter((slice) => !!slice)
  const named = known(slices.slice(0, NAMED))
  const others = known(slices.slice(NAMED))
  const data = addMoney(...others.map((slice) => slice.data))
  return data > 0 ? [...named, { id: OTHERS, name: '其他', color: others[0]!.color, data }] : named
}

/** Returns all days from `first` to `last`, written as 20200501. */
function daysOf(first: string, last: string): string[] {
  const day = new Date(`${formatDate(first)}T00:00`)
  const days: string[] = []
  do {
    days.push(dateStr(day.getTime(), 'Ymd'))
    day.setDate(day.getDate() + 1)
  } while (dateStr(day.getTime(), 'Ymd') <= last)
  return days
}

/** Returns a line for each slice. The line of the other projects comes first. */
export function toLines(
  rows: readonly DayAmount[],
  slices: readonly Slice[],
  { symd, eymd }: { symd: string; eymd: string },
): { categories: string[]; series: Line[] } {
  const days = daysOf(symd, eymd)
  const series = slices
    .map((slice): Line => ({ ...slice, data: days.map(() => 0) }))
    .sort((one, other) => one.id - other.id)
  const lineOf = (wanted: number) => series.find(({ id }) => id === wanted)
  for (const row of rows) {
    const day = days.indexOf(String(row.symd))
    const line = lineOf(row.projectid) ?? lineOf(OTHERS)
    if (day >= 0 && line) line.data[day] = addMoney(line.data[day]!, Math.abs(row.data))
  }
  return { categories: days.map((day) => `${day.slice(4, 6)}.${day.slice(6)}`), series }
}
