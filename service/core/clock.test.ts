/*
 * Checks `daysBack` at 24 clock positions an hour apart, with 50 ids each, because its result
 * depends on both.
 */
import { DAY, HOUR } from '@/libs/core/dates'
import { expect, test } from 'vitest'
import { daysBack, moveClock, resetClock, seconds } from './clock'

test('a sample time of two days ago is on that day, at any time of day', () => {
  for (let hour = 0; hour < 24; hour++) {
    const ages = Array.from({ length: 50 }, (_, id) => (seconds() - daysBack(2, id)) / DAY)
    expect(ages.filter((days) => days < 2 || days > 3)).toEqual([])
    moveClock(HOUR)
  }
  // The offset is module state and would otherwise outlast this test.
  resetClock()
})
