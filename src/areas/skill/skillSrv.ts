import { APIPATH } from '@/libs/config'
import { ask, succeeded } from '@/libs/core'
import { defineModule } from '@/state/defineModule'

export interface ServiceShop {
  /** 99 when the user has no shop yet. */
  status: number
  title?: string
  ads?: string
  services?: unknown[]
  [field: string]: unknown
}

/** The user has no service shop. */
const NO_SHOP = 30001

/** Service shops and paid tasks. */
export const useSkillSrv = defineModule(
  'skillSrv',
  () => ({
    /** The signed-in user's own shop. */
    myService: null as ServiceShop | null,
    /** The shop that a page shows. */
    mitems: null as ServiceShop | null,
  }),
  {
    /** Loads a shop by its id, or the user's own. */
    async loadServiceDetail(args?: { idstr: string }) {
      const reply = await ask<{ datas: ServiceShop }>(APIPATH.skill_srvdetail, args)
      if (succeeded(reply))
        this.initSet(args ? { mitems: reply.datas } : { myService: reply.datas })
      else if (Number(reply?.code) === NO_SHOP && !args) this.initSet({ myService: { status: 99 } })
    },
  },
)
