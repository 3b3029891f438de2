import { getToken, isLogin } from '@/libs/core'
import { onLoad, onShow } from '@/platform/pages'

/**
 * For a page that needs a user: runs once, as soon as somebody is signed in. When nobody is, the person
 * is led to the sign-in, and it runs when they come back from there.
 */
export function onSignedIn(work: () => unknown) {
  let begun = false
  onLoad(() => void isLogin())
  onShow(() => {
    if (begun || !getToken()) return
    begun = true
    void work()
  })
}
