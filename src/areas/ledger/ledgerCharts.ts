import { addMoney, dateStr, formatDate } from '@/libs/core'

/** How the amounts of some days are spread over the projects, and over the days. */

/** What came in for a project, less what was spent. */
export interface ProjectAmount {
  projectid: number
  data: number
}

export interface DayAmount extends ProjectAmount {
  symd: string
}

export interface Slice {
  /** The project; 0 for all that have no slice of their own. */
  id: number
  name: string
  color: string
  data: number
}

export interface Line extends Omit<Slice, 'data'> {
  /** An amount for each day. */
  data: number[]
}

/** How many projects have a slice of their own. */
const NAMED = 6
const OTHERS = 0

export function toSlices(
  rows: readonly ProjectAmount[],
  projects: readonly Omit<Slice, 'data'>[],
): Slice[] {
  // A row without a project keeps its place: what comes after it does not move up.
  const slices = rows.map(({ projectid, data }) => {
    const project = projects.find(({ id }) => id === Number(projectid))
    if (!project) return undefined
    const { id, name, color } = project
    return { id, name, color, data: Math.abs(Number(data)) }
  })
  const known = (part: typeof slices) => part.filter((slice) => !!slice)
  const named = known(slices.slice(0, NAMED))
  const others = known(slices.slice(NAMED))
  const data = addMoney(...others.map((slice) => slice.data))
  return data > 0 ? [...named, { id: OTHERS, name: '其他', color: others[0]!.color, data }] : named
}

/** The days from one to another, as 20200501. */
function daysOf(first: string, last: string): string[] {
  const day = new Date(`${formatDate(first)}T00:00`)
  const days: string[] = []
  do {
    days.push(dateStr(day.getTime(), 'Ymd'))
    day.setDate(day.getDate() + 1)
  } while (dateStr(day.getTime(), 'Ymd') <= last)
  return days
}

/** A line for each slice, with the others first. */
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
    const line = lineOf(Number(row.projectid)) ?? lineOf(OTHERS)
    if (day >= 0 && line) line.data[day] = addMoney(line.data[day]!, Math.abs(Number(row.data)))
  }
  return { categories: days.map((day) => `${day.slice(4, 6)}.${day.slice(6)}`), series }
}
