import { ref } from 'vue'
import { emit } from '@/platform/events'
import { hasTypedAnywhere } from '@/platform/fields'
import { openPage, topPage } from '@/platform/pages'
import { getStorage, removeStorage, setStorage, watchStorage } from '@/platform/storage'
import { Storage } from '../config'
import { removeCarts, removeLeftovers } from '../leftovers'
import { toastThen } from './toastThen'

declare module '@/platform/storage' {
  interface Stored {
    _TOKEN_: string
  }
}

const KEY = '_TOKEN_'
const SIGNIN = '/pages/signin/login'
let token = ''
/**
 * Whether the sign-in ended while the user was typing or writing, and it isn't known yet who signs in next. The sign-in
 * page covers the open pages until then.
 */
const isOpen = ref(false)

/** Returns the sign-in token, or an empty text if the user is signed out. */
export function getToken(): string {
  token ||= getStorage(KEY) ?? ''
  return token
}

/** Signs in with a token, or signs out without one. Everything that a sign-in or sign-out triggers starts here. */
export function setToken(next: string | null) {
  const before = getToken()
  token = next ?? ''
  if (!token) removeStorage(KEY)
  // If another user signs in directly, the data of the previous one has to be removed, too. After an interrupted
  // sign-in, `resumeAfterSignIn` decides.
  if ((!token || (before && before !== token)) && !isOpen.value) forget()
  if (token) signedIn()
}

/** Signs out at the user's request. Unlike an expired sign-in, this also deletes the carts. */
export function signOut() {
  removeCarts()
  setToken(null)
}

/**
 * All windows of the app share one sign-in. If it changes in one window, the others follow. Typed text waits for its
 * author, who may only have to sign in again.
 */
watchStorage(KEY, () => {
  const stored = getStorage(KEY) ?? ''
  if (stored === token) return
  if (token && hasTypedAnywhere()) interruptSignIn()
  setToken(stored)
})

function signedIn() {
  // An SMS check from another account must not count for this one.
  removeStorage(Storage.onScode)
  setStorage(KEY, token)
  emit('onUserOnline')
}

/**
 * Opens the sign-in page, for a sign-in that ends during a write or while the user is typing. The open pages stay
 * unchanged below it, until `resumeAfterSignIn` is told whether the same user has signed in.
 */
export function interruptSignIn() {
  if (isOpen.value) return
  isOpen.value = true
  openPage(SIGNIN)
  // Once the sign-in page has closed, anybody may be using the phone.
  topPage.value!.on('unload', () => resumeAfterSignIn(false))
}

export const isInterrupted = () => isOpen.value

/** Continues after an interrupted sign-in. If another user has signed in, the previous user's data is removed. */
export function resumeAfterSignIn(isSame: boolean) {
  if (!isOpen.value) return
  isOpen.value = false
  if (!isSame) forget()
}

function forget() {
  removeLeftovers()
  // State modules clear the user's data, and the pages are rendered again.
  emit('onUserOffline')
}

/** Returns whether the user is signed in. If not, it shows a message and opens the sign-in page. */
export function isLogin(text = '请先登录账号!!!'): boolean {
  if (getToken()) return true
  toastThen(text, () => openPage(SIGNIN), 1500)
  return false
}
