import { cache } from '@/libs/cache'
import { Storage } from '@/libs/config'
import { forgetImages } from '@/libs/pictureCopies'
import { removeStorage } from '@/platform/storage'

/** What is about the phone and the app's versions, not about what somebody did here. */
const OF_PHONE: readonly string[] = [
  Storage.onCliPushID,
  Storage.onApVersion,
  Storage.onFirstOpen,
  Storage.onApNearVer,
]

/** Removes what pages have handed to one another, and the copies of replies and pictures. The user stays signed in. */
export async function clearCache() {
  for (const key of Object.values(Storage)) if (!OF_PHONE.includes(key)) removeStorage(key)
  await Promise.all([cache.clear(), forgetImages()])
}
