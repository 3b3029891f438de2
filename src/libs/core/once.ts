import { randomId } from '@/platform/ids'
import { md5Str } from './texts'

/**
 * The service takes each write once, by its key. A write that met no answer may have been made all the same:
 * whoever sends it again sends the same key.
 */
const keys = new Map<string, string>()

/** So long after that, in milliseconds, the same is meant to be made a second time. */
const PATIENCE = 5 * 60_000

export function beginWrite(path: string, body: object) {
  const write = md5Str(path + JSON.stringify(body))
  const key = keys.get(write) ?? randomId()
  keys.set(write, key)
  const answered = () => void (keys.get(write) === key && keys.delete(write))
  setTimeout(answered, PATIENCE)
  return { key, answered }
}
