import { defineModule } from './defineModule'

/** A name and face under which the user posts without being known. */
export interface Persona {
  nick: string
  avatar: string
}

/** The anonymous community. */
export const useAnonySrv = defineModule(
  'anonySrv',
  () => ({
    users: [] as Persona[],
    /** Position of the persona in use. */
    uidx: 0,
  }),
  {},
)
