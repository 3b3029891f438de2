import { BUSY, showObstacle, showToast } from '@/libs/core'
import { useUserSrv } from '@/state/userSrv'

/** Whether the user has bound a phone number, which some forms require. If not, shows a message. */
export async function hasPhone(): Promise<boolean> {
  const userSrv = useUserSrv()
  await userSrv.needUser()
  if (!userSrv.mine.id) showToast(BUSY)
  else if (!userSrv.mine.phone) showObstacle('请先绑定手机号')
  return !!userSrv.mine.phone
}
