import type { Grade, Measure } from './starshowSrv'

/** The measures by which stars are rated. `letter` is the prefix of their fields (`gscore`) and pages. */
export const MEASURES = {
  1: { name: '购买力', letter: 'g' },
  2: { name: '活跃度', letter: 'h' },
  3: { name: '关注度', letter: 'f' },
} as const satisfies Record<Measure, object>

export const measures: readonly Measure[] = [1, 2, 3]

/** The place that is shown for a star without figures. */
export const UNPLACED = 999

/** Parses the measure in a page address. */
export const measureOf = (text?: string) => measures.find((measure) => measure === Number(text))

export const scoreField = (measure: Measure) => `${MEASURES[measure].letter}score` as const
export const levelField = (measure: Measure) => `${MEASURES[measure].letter}level` as const

/** The grades and their letters. */
export const grades: readonly (readonly [grade: Grade, letter: string])[] = [
  [0, 'S'],
  [1, 'A'],
  [2, 'B'],
  [3, 'C'],
  [4, 'D'],
]

/** Returns the grade of a level. Returns the first grade if there is no level. */
export const gradeOf = (level: number): Grade => grades[Math.floor((level - 1) / 3)]?.[0] ?? 0
