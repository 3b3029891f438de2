import { APIPATH } from '@/libs/config'
import { call, write } from '@/libs/core'
import { withLists } from '@/libs/numberedLists'
import { defineModule } from '@/state/defineModule'
import type { FanStar } from '@/state/userRecord'

/** What a fan shows of themselves. */
export interface FanProfile {
  nick: string
  avatar: string
  motto: string
  /** 1 when the user follows them. */
  isfocus: number
  /** How many they follow, and how many follow them. */
  myfocus: number
  focusus: number
  stats: { userid: number; isvip?: number; likes: number }
  stars?: FanStar[]
}

/** How far the user is with the certification as an author of own works. */
export interface Writer {
  nick: string
  star: string
  starid: number
  /** The platform, by its place in `dicts.pf`. */
  pf: number
  /** The author's page there, and a screenshot of it. */
  link: string
  thumb: string
  /** 0 under review, 1 certified, 2 refused for the reason in `memo`. */
  status: number
  memo: string
}

const CERTIFIED = 1

export type WriterApplication = Pick<Writer, 'nick' | 'star' | 'starid' | 'link' | 'thumb'> & {
  typepf: number
}

export interface CommunityConfig {
  /** What fans look for most. */
  tags: { name: string }[]
  dicts: { pf?: string[] }
  /** Null as long as the user has not applied. */
  writer: Writer | null
}

/** What everybody sees in the communities of the stars. */
export const useStarIdxSrv = defineModule(
  'starIdxSrv',
  () => ({ config: { tags: [], dicts: {}, writer: null } as CommunityConfig }),
  {
    /** Loads what the communities have in common, and how the user stands there. Gives whether it came. */
    async loadConfig(): Promise<boolean> {
      const config = await call<CommunityConfig>(APIPATH.starv2_idxconfig, {}, { fail: false })
      if (!config) return false
      const dicts = withLists(config.dicts ?? {}, 'pf')
      this.initSet({ config: { ...config, dicts } })
      return true
    },

    /** Whether the user is certified as an author of own works. */
    isWriter(): boolean {
      return this.config.writer?.status === CERTIFIED
    },

    doWriter: (application: WriterApplication) => write(APIPATH.starv2_idxwriter, application),

    /** Gives the fan to the page that is about them; pages of several fans can lie on one another. */
    async loadProfile(args: { userid: number }): Promise<FanProfile | undefined> {
      const found = await call<{ user: FanProfile }>(APIPATH.starv2_idxprofile, args, {
        fail: false,
      })
      return found?.user
    },

    /** Counts anew what the user has given for a star; tells how much that is. */
    async payReset(args: { starid: number }): Promise<string | false> {
      const reply = await call<{ amount?: string }>(APIPATH.user_payreset, args, { fail: false })
      return !!reply && (reply.amount || '0.00')
    },
  },
)
