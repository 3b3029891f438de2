import { cache } from './cache'
import { ask, errorContext, md5Str, succeeded, writeLog, type ApiReply } from './core'

interface CachedLoad<Reply> {
  path: string
  body?: object
  /** Name of the cached copy, if the path alone is ambiguous. */
  name?: string
  /** Lifetime in seconds. */
  lifetime: number
  /** Whether a cached response has all the data that the caller needs. */
  usable?: (reply: Reply) => boolean
  /** Ignores the cached copy, because it has proved to be out of date. */
  skipCache?: boolean
}

const running = new Map<string, Promise<unknown>>()

/**
 * Returns the response from the cache, or else from the service, and then caches it. Returns nothing if both fail.
 * Simultaneous calls for the same response share one request.
 */
export function cachedReply<Payload>(load: CachedLoad<ApiReply & Payload>) {
  const key = md5Str(load.name ?? load.path)
  // With `skipCache`, ignore pending requests as well: their responses are as old as the cached copy.
  const pending = !load.skipCache && running.get(key)
  if (pending) return pending as ReturnType<typeof fetchCached<Payload>>
  const isLatest = () => running.get(key) === answer
  const answer = fetchCached(key, load, isLatest)
  running.set(key, answer)
  return answer
}

async function fetchCached<Payload>(
  key: string,
  { path, body, lifetime, usable = () => true, skipCache }: CachedLoad<ApiReply & Payload>,
  isLatest: () => boolean,
): Promise<(ApiReply & Payload) | undefined> {
  const inContext = errorContext()
  // Delete the old copy at once: the user may close the app before the new response arrives.
  if (skipCache) void cache.remove(key)
  try {
    const kept = await cache.get<ApiReply & Payload>(key).catch((error) => writeLog(3, error))
    if (succeeded(kept) && usable(kept)) return kept
    const reply = await inContext(() => ask<Payload>(path, body))
    if (!succeeded(reply)) return undefined
    // A response that was requested before the cached one proved to be out of date is as old.
    if (isLatest()) void cache.set(key, reply, lifetime)
    return reply
  } finally {
    if (isLatest()) running.delete(key)
  }
}
