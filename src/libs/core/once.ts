import { now } from '@/platform/clock'
import { formInFront } from '@/platform/fields'
import { randomId } from '@/platform/ids'
import { md5Str } from './texts'

/**
 * Writes without a response. The service executes each write once, by its key. A write without a response may have
 * succeeded, so its retry sends the same key. Only the last write about each thing is kept, because another one undoes
 * it: after "unfollow", a second "follow" is a new write.
 */
const unanswered = new Map<string, { content: string; key: string; sent: number }>()

/** After this time (ms) since the last attempt, equal content is a new write, not a retry. */
export const PATIENCE = 5 * 60_000

/**
 * Keys of each form's attempts, by path. If the user corrects a form before the retry, it gets a new key and also sends
 * the earlier ones. The service then changes the record that they created instead of creating a second one.
 */
const tries = new WeakMap<object, Map<string, Set<string>>>()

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
  const thing = thingOf(path, body)
  const content = md5Str(JSON.stringify(body))
  const last = unanswered.get(thing)
  const isRetry = last?.content === content && now() - last.sent < PATIENCE
  const write = { content, key: isRetry ? last.key : randomId(), sent: now() }
  unanswered.set(thing, write)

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
      if (unanswered.get(thing)?.key === write.key) unanswered.delete(thing)
      if (isMade) keys.clear()
    },
  }
}
