/*
 * Adds scores through the staff desk and checks what a fan then sees in the stats, the history and
 * a project of the station.
 */
import { expect, test } from 'vitest'
import type { StationScore } from '@/areas/funding/consoleRecord'
import type { LevelEntry } from '@/state/userRecord'
import { operator } from '../../core/operator'
import { call, FAN } from '../../testing'
import '../funding/handlers'
import './score'

const sid = 801
const stats = () => call<{ stats: StationScore }>(FAN, '/sitelevel/stats', { sid }).stats
const log = () => call<{ list: LevelEntry[] }>(FAN, '/sitelevel/logs', { sid, limit: -1 }).list
const onProject = () =>
  call<{ datas: { sitescore: number } }>(FAN, '/detail', { id: 1 }).datas.sitescore
const add = (fields: object) =>
  operator.request(`/scores/${encodeURIComponent('记分')}`, {
    method: 'POST',
    body: JSON.stringify({ id: sid, ...fields }),
  })

test('a change affects its part, the total, the history and the projects', async () => {
  const before = stats()
  await add({ part: 3, score: -9, title: '结算较晚' })
  const { score, oscore, uscore, tscore } = stats()
  expect([score, tscore]).toEqual([before.score - 9, before.tscore - 9])
  expect(oscore + uscore + tscore).toBe(score)
  // The newest entry comes first and carries the total after it.
  expect(log()[0]).toMatchObject({ title: '结算较晚', score: -9, ttlscore: score })
  // The oldest entry starts from zero, so its running total equals its own score.
  expect(log().at(-1)!.ttlscore).toBe(log().at(-1)!.score)
  expect(onProject()).toBe(score)
})

test('no part exceeds its maximum', async () => {
  const before = stats()
  // The sample entries of part 1 add up to 250, so 51 more would make 301. The reply isn't
  // checked: unchanged stats show that nothing was stored.
  await add({ part: 1, score: 51 })
  expect(stats()).toEqual(before)
})
