import type {
  GradedStar,
  Measure,
  MonthlyFigures,
  MonthValue,
  RankedStar,
  StarFigures,
} from '@/areas/starshow/starshowSrv'
import { now } from '../../core/clock'
import { records } from '../../core/db'
import { findStars } from '../star/stars'
import { iconOf, showOf, showStar } from './shows'

/** Monthly figures of the stars. Averages, rankings, levels and similar stars are all derived from them. */

/** Kinds of figures by number, each with the monthly value of the best sample star. */
const KINDS = {
  /** Money raised by fans, in yuan. */
  1: 2_600_000,
  /** Shares, comments and likes. */
  2: 640_000,
  3: 410_000,
  11: 1_900_000,
  /** Fan community: influence, posts and members. */
  4: 96,
  5: 52_000,
  6: 1_250_000,
  /** Searches, news, days in the top searches, and readers. */
  7: 820_000,
  8: 34_000,
  9: 26,
  10: 2_400_000_000,
} as const
type Kind = keyof typeof KINDS
const kinds = Object.keys(KINDS).map(Number) as Kind[]

/** Kinds that add up to a measure. Other kinds on the same page have different units. */
const PARTS: Record<Measure, readonly Kind[]> = { 1: [1], 2: [2, 3, 11], 3: [7, 8] }
const MEASURES = [1, 2, 3] as const

/** The measure whose page shows a kind. */
const measureOf = (kind: Kind): Measure => (kind === 1 ? 1 : kind >= 7 && kind <= 10 ? 3 : 2)

const YEAR = 12
const HALF = 6

/**
 * Stars with constant sums, just above and below the limit from which the app writes amounts in units of 10,000 (万).
 */
const STEADY = new Map([
  [18, 10_000],
  [31, 9999],
])

/** Sample values by month, oldest first. Popular stars have high values in all kinds. */
function sampleMonths(starid: number, kind: Kind): number[] {
  const steady = kind === 1 && STEADY.get(starid)
  if (steady) return Array.from({ length: YEAR }, () => steady)
  const place = ((starid - 1) * 19) % 45
  const luck = ((starid * (5 + 2 * measureOf(kind))) % 7) / 2
  return Array.from({ length: YEAR }, (_, month) => {
    const season = 0.8 + (((starid + kind) * 7 + month * 5) % 11) / 25
    return Math.round(KINDS[kind] * 0.84 ** (place + luck) * season)
  })
}

/** The last twelve months without the current one, oldest first. */
function lastMonths(): string[] {
  const today = new Date(now())
  return Array.from({ length: YEAR }, (_, index) =>
    String(new Date(today.getFullYear(), today.getMonth() - YEAR + index, 1).getMonth() + 1),
  )
}

const figures = records(() => ({
  months: lastMonths(),
  /** Monthly values by star and kind. */
  values: new Map(
    findStars().map(({ id }) => [
      id,
      new Map(kinds.map((kind) => [kind, sampleMonths(id, kind)] as const)),
    ]),
  ),
}))

const average = (values: readonly number[]) =>
  Math.round(values.reduce((sum, value) => sum + value, 0) / (values.length || 1))

const rated = () => [...figures.values.keys()]
const monthsOf = (starid: number, kind: Kind) => figures.values.get(starid)?.get(kind) ?? []
const named = (values: readonly number[], unit = ''): MonthValue[] =>
  values.map((value, index) => ({ name: `${figures.months[index]}${unit}`, value }))

/** Monthly values of a star in a measure. */
const measured = (starid: number, measure: Measure) =>
  figures.months.map((_, month) =>
    PARTS[measure].reduce((sum, kind) => sum + (monthsOf(starid, kind)[month] ?? 0), 0),
  )

const scoreOf = (starid: number, measure: Measure) =>
  average(measured(starid, measure).slice(-HALF))

/** Ids of the stars, best first. */
const ranking = (score: (starid: number) => number) =>
  rated()
    .map((starid) => ({ starid, score: score(starid) }))
    .sort((a, b) => b.score - a.score)
    .map(({ starid }) => starid)

const byMeasure = (measure: Measure) => ranking((starid) => scoreOf(starid, measure))

/** Place in a ranking, starting at 1, or 0. */
const placeIn = (order: readonly number[], starid: number) => order.indexOf(starid) + 1

/** Level for a place. High levels are rare: each level of grade S has one star, each of grade D five. */
function levelAt(place: number): number {
  let last = 0
  for (let level = 1; level <= 15; level++) {
    last += Math.ceil(level / 3)
    if (place <= last) return place && level
  }
  return 15
}

/** Rankings and levels of all stars. */
function standings() {
  const orders = { 1: byMeasure(1), 2: byMeasure(2), 3: byMeasure(3) }
  const overall = ranking(
    (starid) => -MEASURES.reduce((sum, measure) => sum + placeIn(orders[measure], starid), 0),
  )
  const levelOf = (starid: number, measure?: Measure) =>
    levelAt(placeIn(measure ? orders[measure] : overall, starid))
  return { orders, overall, levelOf }
}
type Standings = ReturnType<typeof standings>

const scored = (starid: number): RankedStar => ({
  ...showStar(starid),
  gscore: scoreOf(starid, 1),
  hscore: scoreOf(starid, 2),
  fscore: scoreOf(starid, 3),
})

const graded = (starid: number, { levelOf }: Standings): GradedStar => ({
  ...showStar(starid),
  glevel: levelOf(starid, 1),
  hlevel: levelOf(starid, 2),
  flevel: levelOf(starid, 3),
})

export const rankedStars = (measure: Measure): RankedStar[] => byMeasure(measure).map(scored)

/** Stars of a grade, from S (0) to D (4). */
export function starsOfGrade(grade: number): GradedStar[] {
  const standing = standings()
  return standing.overall
    .filter((starid) => Math.ceil(standing.levelOf(starid) / 3) === grade + 1)
    .map((starid) => graded(starid, standing))
}

/** Neighbours of a star in a ranking. */
function similar(order: readonly number[], starid: number) {
  const at = order.indexOf(starid)
  const first = Math.max(0, Math.min(at - 1, order.length - 3))
  return order
    .slice(first, first + 3)
    .filter((other) => other !== starid)
    .map((other) => ({ star: showStar(other).star }))
}

const PLATFORMS = ['微博人气榜', '短视频热度榜', '新歌榜', '综艺榜'] as const

/** Sample ranks on other platforms. 0 means that the star isn't ranked there. */
const outside = (starid: number) =>
  PLATFORMS.map((name, index) => ({ name, rank: ((starid + 2) * (index * 17 + 1)) % 64 }))

export function figuresOf(starid: number): StarFigures {
  const standing = standings()
  const { orders, levelOf } = standing
  const nearby = MEASURES.filter((measure) => orders[measure].includes(starid)).map((measure) => {
    const order = orders[measure]
    return [measure, { rank: placeIn(order, starid), nstars: similar(order, starid) }]
  })
  const show = showOf(starid)
  return {
    ...scored(starid),
    ...graded(starid, standing),
    level: levelOf(starid),
    nearby: Object.fromEntries(nearby),
    tag: show && { id: show.id, icon: iconOf(show) },
    attchs: show && outside(starid),
  }
}

/** Latest monthly values of a star in a measure. */
export const statsOf = (starid: number, measure: Measure, limit: number): MonthValue[] =>
  named(measured(starid, measure)).slice(-limit)

const isKind = (kind: number): kind is Kind => kind in KINDS

/** Latest monthly values of a star in one kind, with the averages of all stars. */
export function monthlyOf(starid: number, kind: number, limit: number): MonthlyFigures | undefined {
  if (!isKind(kind)) return undefined
  const all = rated()
  const { levelOf } = standings()
  const measure = measureOf(kind)
  const equals = all.filter((other) => levelOf(other, measure) === levelOf(starid, measure))
  const half = (starids: readonly number[]) =>
    average(starids.flatMap((id) => monthsOf(id, kind).slice(-HALF)))
  const industry = figures.months.map((_, month) =>
    average(all.map((other) => monthsOf(other, kind)[month]!)),
  )
  const recent = (values: readonly number[]) => named(values, '月').slice(-limit)
  return {
    list: [recent(monthsOf(starid, kind)), recent(industry)],
    stats: { avgscore: half([starid]), lavgscore: half(equals), havgscore: half(all) },
  }
}
