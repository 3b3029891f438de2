import { computed } from 'vue'
import { useUserSrv } from '@/state/userSrv'
import { unmetConditions } from './launchConditions'

/** What the user lacks to launch a project, and the rights that they need on the way; who has none is told. */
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
