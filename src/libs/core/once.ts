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

/** What a write is about stands in its ids. */
const thingOf = (path: string, body: object) =>
  path + JSON.stringify(Object.entries(body).filter(([name]) => name.endsWith('id')))

export function beginWrite(path: string, body: object) {
  const thing = thingOf(path, body)
  const content = md5Str(JSON.stringify(body))
  const last = unanswered.get(thing)
  const write = last?.content === content ? last : { content, key: randomId() }
  unanswered.set(thing, write)
  const answered = () => void (unanswered.get(thing) === write && unanswered.delete(thing))
  setTimeout(answered, PATIENCE)
  return { key: write.key, answered }
}
