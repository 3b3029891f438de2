import { expect, test } from 'vitest'
import { stationGrade } from './stationGrade'

test.each([
  [undefined, 'd'],
  [200, 'd'],
  [201, 'c'],
  [400, 'c'],
  [600, 'b'],
  [601, 'a'],
  [799, 'a'],
  [800, 's'],
])('a score of %s has the badge %s', (score, badge) => {
  expect(stationGrade(score).badge).toBe(badge)
})
