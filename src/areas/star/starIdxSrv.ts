import { APIPATH } from '@/libs/config'
import { defineModule } from '@/state/defineModule'

/** What a fan shows of themselves. */
export interface FanProfile {
  /** How many they follow, and how many follow them. */
  myfocus: number
  focusus: number
  stats: { userid: number; isvip?: number; likes: number }
}

/** What everybody sees in the communities of the stars. */
export const useStarIdxSrv = defineModule(
  'starIdxSrv',
  () => ({
    /** The fan looked at last; null while they load. */
    profile: null as FanProfile | null,
  }),
  {
    loadProfile(args: { userid: number }) {
      return this.loadRecord('profile', APIPATH.starv2_idxprofile, args, { from: 'user' })
    },
  },
)
