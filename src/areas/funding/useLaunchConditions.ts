import { computed } from 'vue'
import { useUserSrv } from '@/state/userSrv'
import { unmetConditions } from './launchConditions'

/** What the user lacks to launch a project. */
export function useLaunchConditions() {
  const userSrv = useUserSrv()
  return computed(() =>
    unmetConditions({
      mayLaunch: userSrv.getMethod('F004'),
      phone: userSrv.mine.phone,
      station: userSrv.station,
      idcard: userSrv.idcard,
    }),
  )
}
