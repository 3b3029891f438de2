import { createPinia, setActivePinia } from 'pinia'
import { useConfigSrv } from './configSrv'
import { useIdolsSrv } from './idolsSrv'
import { useImSrv } from './imSrv'
import { useMkSrv } from './mkSrv'
import { useResSrv } from './resSrv'
import { useSkillSrv } from './skillSrv'
import { useSquareSrv } from './squareSrv'
import { useUserSrv } from './userSrv'

/**
 * Creates the one store of the app, and gives the modules that the launch works with. Every other
 * module joins the store when the first page asks for it (`useStarSrv()`).
 */
export function createStore() {
  const pinia = createPinia()
  setActivePinia(pinia)
  const store = {
    configSrv: useConfigSrv(),
    idolsSrv: useIdolsSrv(),
    imSrv: useImSrv(),
    mkSrv: useMkSrv(),
    resSrv: useResSrv(),
    skillSrv: useSkillSrv(),
    squareSrv: useSquareSrv(),
    userSrv: useUserSrv(),
  }
  return { pinia, store }
}

export type Store = ReturnType<typeof createStore>['store']
