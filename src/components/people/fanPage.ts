import { showToast } from '@/libs/core'
import { currentPageNavigation } from '@/platform/pages'

/** Id of users who hide their identity. */
const ANONYMOUS = -1

/** Whether a tap on the user has an effect: it opens their fan page, or explains that they are anonymous. */
export const isSomebody = (userid: number) => userid > 0 || userid === ANONYMOUS

/** Opens the fan page of a user. */
export function openFan(userid: number) {
  if (userid === ANONYMOUS) showToast('该用户为匿名用户')
  else if (userid > 0) currentPageNavigation().open('/pages/star/fans/home', { id: userid })
}
