import { cache } from './cache'
import { ask, errorContext, md5Str, succeeded, writeLog, type ApiReply } from './core'

interface CachedLoad<Reply> {
  path: string
  body?: object
  /** What the copy is called, when the path alone does not say it. */
  name?: string
  /** Seconds for which the reply is good. */
  lifetime: number
  /** Whether a copy from the cache says enough. */
  usable?: (reply: Reply) => boolean
  /** What is kept has proved to be out of date. */
  anew?: boolean
}

const running = new Map<string, Promise<unknown>>()

/**
 * The reply from the cache, else from the service; it is kept as it came. Nothing when both fail. Who
 * asks for the same before it is kept gets the same answer.
 */
export function cachedReply<Payload>(load: CachedLoad<ApiReply & Payload>) {
  const key = md5Str(load.name ?? load.path)
  // What is on its way, or just being kept, is as old as the copy.
  const answer = (!load.anew && running.get(key)) || fetchCached(key, load)
  running.set(key, answer)
  return answer as ReturnType<typeof fetchCached<Payload>>
}

async function fetchCached<Payload>(
  key: string,
  { path, body, lifetime, usable = () => true, anew }: CachedLoad<ApiReply & Payload>,
): Promise<(ApiReply & Payload) | undefined> {
  const inContext = errorContext()
  let keeping: Promise<void> | undefined
  // At once: the app may be closed before the new one has come.
  if (anew) void cache.remove(key)
  try {
    const kept = anew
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
