import { cache } from './cache'
import { ask, errorContext, md5Str, sleep, succeeded, writeLog, type ApiReply } from './core'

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

/** Seconds after which the service is asked as well. The database may take longer to open than a request takes. */
const PATIENCE = 0.1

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

async function findCached<Payload>(
  key: string,
  { usable = () => true, skipCache }: CachedLoad<ApiReply & Payload>,
) {
  // Delete the old copy at once: the user may close the app before the new response arrives.
  if (skipCache) return void cache.remove(key)
  const kept = await cache.get<ApiReply & Payload>(key).catch((error) => writeLog(3, error))
  return succeeded(kept) && usable(kept) ? kept : undefined
}

async function fetchCached<Payload>(
  key: string,
  load: CachedLoad<ApiReply & Payload>,
  isLatest: () => boolean,
): Promise<(ApiReply & Payload) | undefined> {
  const inContext = errorContext()
  const { path, body, lifetime } = load
  try {
    const cached = findCached(key, load)
    const early = await Promise.race([cached, sleep(PATIENCE).then(() => undefined)])
    if (early) return early
    // Without a network, the cached response still arrives, and nobody needs to know about the failure.
    const asked = inContext(() =>
      ask<Payload>(path, body, { handlesFailure: cached.then(Boolean) }),
    ).then((reply) => {
      if (!succeeded(reply)) return undefined
      // A response that was requested before the cached one proved to be out of date is as old.
      if (isLatest()) void cache.set(key, reply, lifetime)
      return reply
    })
    return await Promise.race([
      cached.then((reply) => reply ?? asked),
      asked.then((reply) => reply ?? cached),
    ])
  } finally {
    if (isLatest()) running.delete(key)
  }
}
