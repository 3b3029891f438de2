import { cache } from '@/libs/cache'
import { Storage } from '@/libs/config'
import { removeStorage } from '@/platform/storage'

/** What is about the phone and the app's versions, not about what somebody did here. */
const KEPT = new Set<string>([
  Storage.onCliPushID,
  Storage.onApVersion,
  Storage.onFirstOpen,
  Storage.onApNearVer,
])

/** Removes what pages have left on the phone, and the copies of replies. The user stays signed in. */
export async function clearCache() {
  for (const key of Object.values(Storage)) if (!KEPT.has(key)) removeStorage(key)
  await cache.clear()
}
