import { useImSrv } from '@/areas/chat/imSrv'
import { useIdolsSrv } from '@/areas/funding/idolsSrv'
import { useMkSrv } from '@/areas/market/mkSrv'
import { useResSrv } from '@/areas/resource/resSrv'
import { useSkillSrv } from '@/areas/skill/skillSrv'
import { useConfigSrv } from '@/state/configSrv'
import { useSquareSrv } from '@/state/squareSrv'
import { useUserSrv } from '@/state/userSrv'

/**
 * The modules that the launch works with. There is one store: every module joins it when somebody first
 * asks for it (`useMkSrv()`), and everybody finds the same.
 */
export function createStore() {
  return {
    configSrv: useConfigSrv(),
    idolsSrv: useIdolsSrv(),
    imSrv: useImSrv(),
    mkSrv: useMkSrv(),
    resSrv: useResSrv(),
    skillSrv: useSkillSrv(),
    squareSrv: useSquareSrv(),
    userSrv: useUserSrv(),
  }
}

export type Store = ReturnType<typeof createStore>
