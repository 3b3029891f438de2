import { showToast } from '@/libs/core'
import { fromHere } from '@/platform/pages'

/** Somebody who hides who they are. */
const ANONYMOUS = -1

/** Whether there is something to open, or to say. */
export const isSomebody = (userid: number) => userid > 0 || userid === ANONYMOUS

/** Opens the fan page of a user. */
export function openFan(userid: number) {
  if (userid === ANONYMOUS) showToast('该用户为匿名用户')
  else if (userid > 0) fromHere().open('/pages/star/fans/home', { id: userid })
}
