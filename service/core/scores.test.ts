import { expect, test } from 'vitest'
import { sampleScore, sumScore, type ScoreChange } from './scores'

const MOST = [0, 300, 400, 300]
const change = (part: ScoreChange['part'], score: number): ScoreChange => ({
  part,
  score,
  title: '',
  stime: 1,
})

test('each part stays between 0 and its maximum, and the log has the total after each change', () => {
  const history = [change(1, 290), change(1, 20), change(3, -5), change(2, 40), change(1, -1)]
  const { parts, total, logs } = sumScore(history, MOST)
  expect(parts).toEqual([0, 299, 40, 0])
  expect(total).toBe(339)
  expect(logs.map(({ ttlscore }) => ttlscore)).toEqual([339, 340, 300, 300, 290])
})

test.each([38, 456, 812])('a sample history adds up to %d', (total) => {
  const latest = [change(2, 2), change(3, -5), change(1, 12)]
  expect(sumScore(sampleScore(total, MOST, latest), MOST).total).toBe(total)
})
