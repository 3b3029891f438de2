import { APIPATH } from '@/libs/config'
import { call, getToken } from '@/libs/core'
import { getStorage, setStorage } from '@/platform/storage'
import { defineModule } from '@/state/defineModule'

/** A name and face under which the user posts without being known. */
export interface Persona {
  nick: string
  avatar: string
}

/** 1 speaks under a persona, 0 as oneself. */
export type Identity = 0 | 1

declare module '@/platform/storage' {
  interface Stored {
    _anonyState_: Identity
    anonyUidx: number
  }
}

/* Both choices outlive a restart. */
const IDENTITY = '_anonyState_'
const PERSONA = 'anonyUidx'

/** The anonymous community. */
export const useAnonySrv = defineModule(
  'anonySrv',
  () => ({
    users: [] as Persona[],
    /** Position of the persona in use. */
    uidx: 0,
  }),
  {
    /** Loads the personas that the service offers the signed-in user. */
    async loadAnonymous(): Promise<Persona[] | false> {
      if (!getToken()) return false
      const path = APIPATH.anonymous_rnduser
      const reply = await call<{ users: Persona[] }>(path)
      if (!reply) return false
      const { users } = reply
      const kept = Number(getStorage(PERSONA))
      this.initSet({ users, uidx: users[kept] ? kept : 0 })
      return users
    },

    setPersona(uidx: number) {
      setStorage(PERSONA, uidx)
      this.uidx = uidx
    },

    /** How the person spoke last; who never chose is anonymous. */
    identity(): Identity {
      return getStorage(IDENTITY) ?? 1
    },

    setIdentity(identity: Identity) {
      setStorage(IDENTITY, identity)
    },
  },
)
