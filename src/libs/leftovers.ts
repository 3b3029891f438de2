import {
  clearStorage,
  dropPageValues,
  getStorage,
  removeStorage,
  setStorage,
  type Stored,
} from '@/platform/storage'
import { Storage } from './config'

declare module '@/platform/storage' {
  interface Stored {
    dzCartOwner: number
  }
}

/** Data that an expired sign-in leaves to its user: the carts and their owner, and the position of the current star. */
const OWNED = [Storage.onShopping, Storage.onMKShopping, Storage.onCartOwner, '_midstar_'] as const

/** Keys that stay on the phone when the user changes. All other stored data belongs to the previous user. */
const OUTLIVING: readonly (keyof Stored)[] = [
  // Data about the phone, the app's versions and the service, which is the same for all users.
  '_UUID_',
  '_BEHIND_',
  '_SAPI_',
  'APPDBINITv2',
  '_CACHED_',
  'onApNearVerSTime',
  Storage.onCliPushID,
  Storage.onApVersion,
  Storage.apApVersion,
  Storage.onApNearVer,
  Storage.onFirstOpen,
  // The token may already belong to the next user.
  '_TOKEN_',
  // These records contain their user's id, so other users are not affected. The carts stay because a sign-in may expire
  // on the way to the payment.
  ...OWNED,
  'onShowSetPhoneTime',
  '_PAYING_',
  '_SUBJECTS_',
  '_UNSENT_',
]

/** Removes the previous user's data from the phone. */
export const removeLeftovers = () => clearStorage(OUTLIVING)

/** Removes what an expired sign-in leaves to its user, including the values of the open pages. */
export function removeCarts() {
  OWNED.forEach(removeStorage)
  dropPageValues(0)
}

/** Each user has their own carts and current star. A cart filled before signing in moves to the user. */
export function keepCartsFor(userid: number) {
  const owner = getStorage(Storage.onCartOwner)
  if (owner && owner !== userid) {
    removeCarts()
    // If the phone discarded the app while the sign-in page was open, the previous user's data is still here.
    removeLeftovers()
  }
  setStorage(Storage.onCartOwner, userid)
}
