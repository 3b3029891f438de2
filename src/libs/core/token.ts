import { emit } from '@/platform/events'
import { openPage } from '@/platform/pages'
import { getStorage, removeStorage, setStorage, watchStorage } from '@/platform/storage'
import { Storage } from '../config'
import { removeCarts, removeLeftovers } from '../leftovers'
import { toastThen } from './toastThen'
import { showToast } from './messages'

declare module '@/platform/storage' {
  interface Stored {
    _TOKEN_: string
  }
}

const KEY = '_TOKEN_'
const SIGNIN = '/pages/signin/login'
let token = ''
/** A sign-in has ended, and it is not clear yet who is next. */
let isOpen = false

/** The sign-in token; empty when signed out. */
export function getToken(): string {
  token ||= getStorage(KEY) ?? ''
  return token
}

/** Signs in with a token, or out with none. Everything that follows from either starts here. */
export function setToken(next: string | null) {
  const before = getToken()
  token = next ?? ''
  // Who takes the phone over from somebody who is still signed in finds nothing of theirs either.
  if (!token || (before && before !== token)) signedOut()
  if (token) signedIn()
}

/** Somebody gives the phone out of their hand: their carts go with them. */
export function signOut() {
  removeCarts()
  setToken(null)
}

/** The windows of the app share one sign-in: when it changes in one, the others follow. */
watchStorage(KEY, () => {
  const stored = getStorage(KEY) ?? ''
  if (stored !== token) setToken(stored)
})

function signedIn() {
  // An SMS check passed under another account must not count for this one.
  removeStorage(Storage.onScode)
  setStorage(KEY, token)
  emit('onUserOnline')
}

/**
 * The sign-in has ended over something that the user wrote. What they have open stays as it is under the
 * sign-in page, until `resumeAfterSignIn` says who comes next.
 */
export function interruptSignIn(text: string) {
  token = ''
  removeStorage(KEY)
  isOpen = true
  showToast(text)
  openPage(SIGNIN)
}

export const isInterrupted = () => isOpen

/** Whoever was interrupted goes on where they were; anybody else finds nothing of theirs. */
export function resumeAfterSignIn(isSame: boolean) {
  if (!isOpen) return
  isOpen = false
  if (!isSame) forget()
}

function signedOut() {
  isOpen = false
  removeStorage(KEY)
  forget()
}

function forget() {
  removeLeftovers()
  // Every state module empties what is not shared, and the pages are drawn anew.
  emit('onUserOffline')
}

/** Whether somebody is signed in. When not, it says so and leads to the sign-in page. */
export function isLogin(text = '请先登录账号!!!'): boolean {
  if (getToken()) return true
  toastThen(text, () => openPage(SIGNIN), 1500)
  return false
}
