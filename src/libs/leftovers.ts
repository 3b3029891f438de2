import {
  clearStorage,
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

const CARTS = [Storage.onShopping, Storage.onMKShopping, Storage.onCartOwner] as const

/** What outlives a user on the phone. All else that pages keep there was their own. */
const OUTLIVING: readonly (keyof Stored)[] = [
  // About the phone, the app's versions and the way to the service.
  '_UUID_',
  '_SAPI_',
  'APPDBINITv2',
  'onApNearVerSTime',
  Storage.onCliPushID,
  Storage.onApVersion,
  Storage.apApVersion,
  Storage.onApNearVer,
  Storage.onFirstOpen,
  // Of the next one already.
  '_TOKEN_',
  // These name their user, and count for nobody else. A sign-in may end by itself on the way to the payment.
  ...CARTS,
  'onShowSetPhoneTime',
  '_SUBJECTS_',
]

/** Removes what the last user has left on the phone. */
export const removeLeftovers = () => clearStorage(OUTLIVING)

export const removeCarts = () => CARTS.forEach(removeStorage)

/** What somebody has put into the carts waits for them alone. Who fills one before they sign in, keeps it. */
export function keepCartsFor(userid: number) {
  const owner = getStorage(Storage.onCartOwner)
  if (owner && owner !== userid) removeCarts()
  setStorage(Storage.onCartOwner, userid)
}
