import type { LevelEntry } from '@/state/userRecord'
import { daysBack } from './clock'

/**
 * A change of a score. A score has three parts and is at most 1000. Only its history is stored; the parts and totals
 * are derived from it.
 */
export interface ScoreChange {
  /** The configuration has the name and the maximum of each part. */
  part: 1 | 2 | 3
  title: string
  score: number
  lmsg?: string
  stime: number
}

/** Sums up a history, the oldest change first. Each part stays between 0 and its maximum. */
export function sumScore(history: readonly ScoreChange[], most: readonly number[]) {
  const parts = [0, 0, 0, 0] as [none: 0, number, number, number]
  const logs = history.map(({ part, title, score, lmsg = '', stime }): LevelEntry => {
    parts[part] = Math.min(Math.max(parts[part] + score, 0), most[part]!)
    return { title, score, lmsg, stime, ttlscore: parts[1] + parts[2] + parts[3] }
  })
  return {
    parts,
    total: logs.at(-1)?.ttlscore ?? 0,
    stime: logs.at(-1)?.stime ?? 0,
    /** The newest change first, as the app shows them. */
    logs: logs.reverse(),
  }
}

/** Returns a sample history with this total: an earlier score for each part, then the latest changes. */
export function sampleScore(
  total: number,
  most: readonly number[],
  latest: readonly Omit<ScoreChange, 'stime'>[],
): ScoreChange[] {
  const before = total - latest.reduce((sum, { score }) => sum + score, 0)
  const all = most.reduce((sum, part) => sum + part, 0)
  const first = Math.floor((before * most[1]!) / all)
  const third = Math.floor((before * most[3]!) / all)
  const earlier = [first, before - first - third, third].map((score, index) => ({
    part: (index + 1) as 1 | 2 | 3,
    title: '历史积分',
    score,
  }))
  const changes = [...earlier, ...latest]
  return changes.map((change, index) => ({
    ...change,
    stime: daysBack((changes.length - index) * 2, total + index),
  }))
}
