/*
 * Checks that the figures derived in different ways agree: whole rankings against the pages of
 * single stars, grades against levels, and ranking scores against chart averages. The records are
 * reset before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import type { Measure } from '@/areas/starshow/starshowSrv'
import { resetRecords } from '../../core/db'
import { figuresOf, monthlyOf, rankedStars, starsOfGrade } from './figures'

beforeEach(resetRecords)

test.each<Measure>([1, 2, 3])(
  'ranking %d lists each star once, at the same place as on its own page',
  (measure) => {
    const ranking = rankedStars(measure)
    expect(new Set(ranking.map(({ starid }) => starid)).size).toBe(45)
    const places = ranking.map(({ starid }) => figuresOf(starid).nearby?.[measure]?.rank)
    expect(places).toEqual(ranking.map((_, index) => index + 1))
  },
)

// Each grade spans three levels: grade 2, for instance, holds levels 7 to 9.
test('each star has one grade, which matches its level', () => {
  const graded = [0, 1, 2, 3, 4].flatMap((grade) =>
    starsOfGrade(grade).map(({ starid }) => ({ grade, starid })),
  )
  expect(new Set(graded.map(({ starid }) => starid)).size).toBe(45)
  for (const { grade, starid } of graded) {
    const { level } = figuresOf(starid)
    expect(level).toBeGreaterThan(grade * 3)
    expect(level).toBeLessThanOrEqual(grade * 3 + 3)
  }
})

// Measure 1 consists of kind 1 alone, and both averages cover the last six months, whatever the
// limit of the chart.
test('stars are ranked by the average that their chart shows', () => {
  const { starid, gscore } = rankedStars(1)[0]!
  expect(monthlyOf(starid, 1, 12)?.stats.avgscore).toBe(gscore)
})
