import { cache } from '@/libs/cache'
import { Storage } from '@/libs/config'
import { forgetImages } from '@/libs/pictureCopies'
import { removeStorage } from '@/platform/storage'

/** Storage keys about the phone and the app version, which are kept. */
const OF_PHONE: readonly string[] = [
  Storage.onCliPushID,
  Storage.onApVersion,
  Storage.onFirstOpen,
  Storage.onApNearVer,
]

/** Removes data handed over between pages, and cached responses and pictures. The user stays signed in. */
export async function clearCache() {
  for (const key of Object.values(Storage)) if (!OF_PHONE.includes(key)) removeStorage(key)
  await Promise.all([cache.clear(), forgetImages()])
}
