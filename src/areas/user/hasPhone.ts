import { showObstacle } from '@/libs/core'
import { useUserSrv } from '@/state/userSrv'

/** Whether the user has bound a phone number, which some forms require. If not, shows a message. */
export async function hasPhone(): Promise<boolean> {
  const userSrv = useUserSrv()
  if (!(await userSrv.hasUser())) return false
  if (!userSrv.mine.phone) showObstacle('请先绑定手机号')
  return !!userSrv.mine.phone
}
