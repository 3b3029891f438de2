import { refuse } from '../../core/area'
import { now } from '../../core/clock'
import { records } from '../../core/db'

/**
 * Protects passwords and security answers against guessing. After several wrong attempts in a row, further ones are
 * refused for a while.
 */

const MOST = 5
const PAUSE = 15 * 60_000

const kept = records(() => ({
  /** Number of wrong attempts by the name of the secret, and the time until which they count. */
  failures: new Map<string, { count: number; until: number }>(),
}))

/** Resets the wrong attempts, for a new secret. */
export const forgetAttempts = (name: string) => void kept.failures.delete(name)

/** Refuses a wrong secret. After too many wrong attempts, a correct one is refused, too. */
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
