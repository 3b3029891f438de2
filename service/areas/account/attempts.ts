import { refuse } from '../../core/area'
import { now } from '../../core/clock'
import { records } from '../../core/db'

/** Passwords and answers that somebody tries: after some wrong ones in a row, nobody can try for a while. */

const MOST = 5
const PAUSE = 15 * 60_000

const kept = records(() => ({
  /** By what is tried: how often it was wrong, and until when that counts. */
  failures: new Map<string, { count: number; until: number }>(),
}))

/** The secret is a new one: what was tried before says nothing any more. */
export const forgetAttempts = (name: string) => void kept.failures.delete(name)

/** Refuses a wrong secret, and a right one too while too many wrong ones are remembered. */
export function attempt(name: string, isRight: boolean, wrong: string) {
  const { count, until } = kept.failures.get(name) ?? { count: 0, until: 0 }
  const remembered = until > now() ? count : 0
  if (remembered >= MOST) {
    refuse(`错误次数过多,请${Math.ceil((until - now()) / 60_000)}分钟后再试`)
  }
  if (isRight) return forgetAttempts(name)
  kept.failures.set(name, { count: remembered + 1, until: now() + PAUSE })
  refuse(wrong)
}
