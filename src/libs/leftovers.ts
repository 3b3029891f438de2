import { removeStorage } from '@/platform/storage'
import { Storage } from './config'

/** What is about the phone and the app's versions, not about what somebody did here. */
const OF_PHONE: readonly string[] = [
  Storage.onCliPushID,
  Storage.onApVersion,
  Storage.onFirstOpen,
  Storage.onApNearVer,
]

/**
 * What outlives a sign-in: carts, which are filled without one and must not be lost when it ends on the way
 * to the payment, and where a newer version can be fetched.
 */
export const OF_NOBODY = [Storage.onShopping, Storage.onMKShopping, Storage.apApVersion]

/** Removes what pages have left on the phone, for themselves or for one another. */
export function removeLeftovers(kept: readonly string[] = []) {
  for (const key of Object.values(Storage)) {
    if (!OF_PHONE.includes(key) && !kept.includes(key)) removeStorage(key)
  }
}
