import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { Storage } from './config'

declare module '@/platform/storage' {
  interface Stored {
    dzCartOwner: number
  }
}

/** What is about the phone and the app's versions, not about what somebody did here. */
const OF_PHONE: readonly string[] = [
  Storage.onCliPushID,
  Storage.onApVersion,
  Storage.onFirstOpen,
  Storage.onApNearVer,
]

const CARTS = [Storage.onShopping, Storage.onMKShopping]

/** Where a newer version can be fetched. */
export const OF_NOBODY = [Storage.apApVersion]

/** What outlives a sign-in that ends by itself: carts, since it may end on the way to the payment. */
export const OUTLIVING = [...OF_NOBODY, ...CARTS, Storage.onCartOwner]

/** What somebody has put into the carts waits for them alone. Who fills one before they sign in, keeps it. */
export function keepCartsFor(userid: number) {
  const owner = getStorage(Storage.onCartOwner)
  if (owner && owner !== userid) CARTS.forEach((key) => removeStorage(key))
  setStorage(Storage.onCartOwner, userid)
}

/** Removes what pages have left on the phone, for themselves or for one another. */
export function removeLeftovers(kept: readonly string[] = []) {
  for (const key of Object.values(Storage)) {
    if (!OF_PHONE.includes(key) && !kept.includes(key)) removeStorage(key)
  }
}
