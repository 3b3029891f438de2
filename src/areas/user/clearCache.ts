import { cache } from '@/libs/cache'
import { Storage } from '@/libs/config'
import { forgetImages } from '@/libs/pictureCopies'
import { removeStorage } from '@/platform/storage'

/** Storage keys that are kept: about the phone and the app version, and what the user has settled for today. */
const KEPT: readonly string[] = [
  Storage.onCliPushID,
  Storage.onApVersion,
  Storage.onFirstOpen,
  Storage.onApNearVer,
  Storage.onHintDraw,
  Storage.onHintAuction,
  Storage.onPayReset,
]

/** Removes data handed over between pages, and cached responses and pictures. The user stays signed in. */
export async function clearCache() {
  for (const key of Object.values(Storage)) if (!KEPT.includes(key)) removeStorage(key)
  await Promise.all([cache.clear(), forgetImages()])
}
