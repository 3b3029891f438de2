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
  const answer = (!load.skipCache && running.get(key)) || fetchCached(key, load)
  running.set(key, answer)
  return answer as ReturnType<typeof fetchCached<Payload>>
}

async function fetchCached<Payload>(
  key: string,
  { path, body, lifetime, usable = () => true, skipCache }: CachedLoad<ApiReply & Payload>,
): Promise<(ApiReply & Payload) | undefined> {
  const inContext = errorContext()
  let keeping: Promise<void> | undefined
  // Delete the old copy at once: the user may close the app before the new response arrives.
  if (skipCache) void cache.remove(key)
  try {
    const kept = skipCache
      ? undefined
      : await cache.get<ApiReply & Payload>(key).catch((error) => writeLog(3, error))
    if (succeeded(kept) && usable(kept)) return kept
    const reply = await inContext(() => ask<Payload>(path, body))
    if (!succeeded(reply)) return undefined
    keeping = cache.set(key, reply, lifetime)
    return reply
  } finally {
    void Promise.resolve(keeping).then(() => running.delete(key))
  }
}
