import { cache } from '@/libs/cache'
import { removeLeftovers } from '@/libs/leftovers'

/** Removes what pages have left on the phone, and the copies of replies. The user stays signed in. */
export async function clearCache() {
  removeLeftovers()
  await cache.clear()
}
