import { now } from '@/platform/clock'
import { onEvent } from '@/platform/events'
import { formInFront } from '@/platform/fields'
import { randomId } from '@/platform/ids'
import { getStorage, setStorage } from '@/platform/storage'
import { printable } from './messages'
import { md5Str } from './texts'
import { getToken } from './token'

/** User ids by token. Each sign-in has a new token, so only the id shows that the same user is back. */
const writers = new Map<string, number>()
const writerOf = (token: string) => writers.get(token) ?? token

/** Tells to which user the current token belongs. */
export const setWriter = (userid: number) => void writers.set(getToken(), userid)

/** A write without a response. */
interface Write {
  token: string
  /** Path and ids. */
  thing: string
  /** Hash of the body. */
  content: string
  key: string
  /**
   * Time of the last attempt by `performance.now()`. By the phone's clock, a retry could seem too late and pay a second
   * time, because the phone may have corrected its clock before it.
   */
  sent: number
  /** The body has a field like a password, which somebody could find by hashing guesses. */
  isSecret: boolean
  /** Price in coins, if it has one. */
  coins?: number
}

declare module '@/platform/storage' {
  interface Stored {
    /** Writes of the signed-in user without a response. */
    _WRITES_: Write[]
  }
}

/** Stored times are by the service's clock, because `performance.now()` starts anew with the app. */
const clockLead = () => now() - performance.now()
const shifted = (write: Write, time: number): Write => ({ ...write, sent: write.sent + time })

/**
 * The service executes each write once, by its key. A write without a response may have succeeded, so its retry sends
 * the same key. Only a user's last write about each thing is kept, because another one undoes it: after "unfollow", a
 * second "follow" is a new write. These are the writes of this window.
 */
let own: Write[] = []

/**
 * Reads the writes of other windows and of this one before a restart. Converts their times as late as possible: the
 * phone may have corrected its clock since, and the app knows the right time only after a response.
 */
const getOthers = () =>
  (getStorage('_WRITES_') ?? [])
    .filter(({ key }) => !own.some((write) => write.key === key))
    .map((write) => shifted(write, -clockLead()))

/** Removes writes and adds new ones. Also stores them, because the phone may discard the page before the retry. */
function replaceWrites(isObsolete: (write: Write) => boolean, added: Write[] = []) {
  const others = getOthers().filter((write) => !isObsolete(write))
  own = [...own.filter((write) => !isObsolete(write)), ...added]
  const isStored = ({ token, isSecret }: Write) => token === getToken() && !isSecret
  const stored = [...others, ...own].filter(isStored)
  setStorage(
    '_WRITES_',
    stored.map((write) => shifted(write, clockLead())),
  )
}

/** After this time (ms) since the last attempt, equal content is a new write, not a retry. */
const PATIENCE = 5 * 60_000

const isRepeatable = ({ sent }: Write) => performance.now() - sent < PATIENCE

const isOfUser = ({ token }: Write) => writerOf(token) === writerOf(getToken())

/** Returns the user's writes that could still be retried, the oldest first. */
const getRepeatable = () =>
  [...getOthers(), ...own].filter((write) => isRepeatable(write) && isOfUser(write))

/** Whether the user has a recent write without a response. Only the service knows what it has changed. */
export const hasUnansweredWrite = () => getRepeatable().length > 0

/** Price in coins of the writes that begin now. */
let coins: number | undefined

/** Runs a step that sends a write for coins. It has to begin the write before its first `await`. */
export function withPrice<Result>(price: number, step: () => Result): Result {
  coins = price
  try {
    return step()
  } finally {
    coins = undefined
  }
}

/** Returns the coins that the user may have paid by recent writes without a response. */
export const getUnansweredCoins = () =>
  getRepeatable().reduce((sum, write) => sum + (write.coins ?? 0), 0)

/**
 * Keys of each form's attempts, by path. If the user corrects a form before the retry, it gets a new key and also sends
 * the earlier ones. The service then changes the record that they created instead of creating a second one.
 */
let tries = new WeakMap<object, Map<string, Set<string>>>()
// The next user gets the same pages with empty forms.
onEvent('onUserOffline', () => (tries = new WeakMap()))

function triesOf(path: string): Set<string> {
  const form = formInFront()
  const paths = tries.get(form) ?? new Map<string, Set<string>>()
  const keys = paths.get(path) ?? new Set()
  tries.set(form, paths.set(path, keys))
  return keys
}

/** Identifies what a write is about, by the ids in its body. */
const thingOf = (path: string, body: object) =>
  path + JSON.stringify(Object.entries(body).filter(([name]) => name.endsWith('id')))

export function beginWrite(path: string, body: object) {
  const [token, thing, text] = [getToken(), thingOf(path, body), JSON.stringify(body)]
  const content = md5Str(text)
  const isEarlier = (write: Write) => write.thing === thing && isOfUser(write)
  const last = getRepeatable().findLast(isEarlier)
  const isRetry = last?.content === content
  const key = isRetry ? last.key : randomId()
  const sent = performance.now()
  const write = { token, thing, content, key, sent, isSecret: printable(body) !== text, coins }
  replaceWrites((other) => isEarlier(other) || !isRepeatable(other), [write])

  const keys = triesOf(path).add(write.key)
  const earlier = [...keys].filter((key) => key !== write.key)
  return {
    isRetry,
    keys: { _once_: write.key, ...(earlier.length && { _earlier_: earlier }) },
    /**
     * Call this when the response has arrived. After a refusal, the keys are kept, because earlier attempts may have
     * succeeded.
     */
    answered(isMade: boolean) {
      replaceWrites((other) => other.key === key)
      if (isMade) keys.clear()
    },
  }
}
