import { formInFront } from '@/platform/fields'
import { randomId } from '@/platform/ids'
import { md5Str } from './texts'

/**
 * The service takes each write once, by its key. A write that met no answer may have been made all the same:
 * whoever sends it again sends the same key. Kept is the last one about each thing, for another one undoes it:
 * who was followed, and then no longer, is followed anew.
 */
const unanswered = new Map<string, { content: string; key: string }>()

/** So long after that, in milliseconds, the same is meant to be made a second time. */
const PATIENCE = 5 * 60_000

/**
 * A form that was corrected before it is sent again has another key, and brings along those of its earlier tries:
 * what one of them has made is changed then, and not made a second time. Kept by the form and the path.
 */
const tries = new WeakMap<object, Map<string, Set<string>>>()

function triesOf(path: string): Set<string> {
  const form = formInFront()
  const paths = tries.get(form) ?? new Map<string, Set<string>>()
  const keys = paths.get(path) ?? new Set()
  tries.set(form, paths.set(path, keys))
  return keys
}

/** What a write is about stands in its ids. */
const thingOf = (path: string, body: object) =>
  path + JSON.stringify(Object.entries(body).filter(([name]) => name.endsWith('id')))

export function beginWrite(path: string, body: object) {
  const thing = thingOf(path, body)
  const content = md5Str(JSON.stringify(body))
  const last = unanswered.get(thing)
  const write = last?.content === content ? last : { content, key: randomId() }
  unanswered.set(thing, write)
  const forget = () => void (unanswered.get(thing) === write && unanswered.delete(thing))
  setTimeout(forget, PATIENCE)

  const keys = triesOf(path).add(write.key)
  const earlier = [...keys].filter((key) => key !== write.key)
  return {
    keys: { _once_: write.key, ...(earlier.length && { _earlier_: earlier }) },
    /** An answer came. A refusal says nothing about the tries before it. */
    answered(isMade: boolean) {
      forget()
      if (isMade) keys.clear()
    },
  }
}
