import { useConfigSrv } from './configSrv'
import { useIdolsSrv } from './idolsSrv'
import { useImSrv } from './imSrv'
import { useMkSrv } from './mkSrv'
import { useResSrv } from './resSrv'
import { useSkillSrv } from './skillSrv'
import { useSquareSrv } from './squareSrv'
import { useUserSrv } from './userSrv'

/**
 * The modules that the launch works with. There is one store: every module joins it when somebody first
 * asks for it (`useStarSrv()`), and everybody finds the same.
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
