import { computed } from 'vue'
import { useUserSrv } from '@/state/userSrv'
import { unmetConditions } from './launchConditions'

/**
 * Returns the requirements for launching a project that the user doesn't meet yet, and checks for the permissions that
 * they need. The checks show a message if a permission is missing.
 */
export function useLaunchConditions() {
  const userSrv = useUserSrv()
  return {
    unmet: computed(() =>
      unmetConditions({
        phone: userSrv.mine.phone,
        station: userSrv.station,
        idcard: userSrv.idcard,
      }),
    ),
    mayLaunch: () => userSrv.hasRight('F004', '您没有发起应援活动的权限'),
    mayCertify: () => userSrv.hasRight('O001', '您无权限查看实名认证信息'),
  }
}
