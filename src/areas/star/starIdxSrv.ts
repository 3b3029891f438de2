import { APIPATH } from '@/libs/config'
import { call, formatPrice, write } from '@/libs/core'
import { withLists } from '@/libs/numberedLists'
import { defineModule } from '@/state/defineModule'
import type { FanStar } from '@/state/userRecord'

/** The public profile of a fan. */
export interface FanProfile {
  nick: string
  avatar: string
  motto: string
  /** 1 when the user follows this fan. */
  isfocus: number
  /** How many users the fan follows (`myfocus`), and how many follow the fan (`focusus`). */
  myfocus: number
  focusus: number
  stats: { userid?: number; isvip?: number; likes: number }
  stars?: FanStar[]
}

/** The user's application to become a certified author of original works. */
export interface Writer {
  nick: string
  star: string
  starid: number
  /** Index of the platform in `dicts.pf`. */
  pf: number
  /** The author's page on that platform, and a screenshot of it. */
  link: string
  thumb: string
  /** 0 in review, 1 certified, 2 refused for the reason in `memo`. */
  status: number
  memo: string
}

const CERTIFIED = 1

export type WriterApplication = Pick<Writer, 'nick' | 'star' | 'starid' | 'link' | 'thumb'> & {
  typepf: number
}

export interface CommunityConfig {
  /** Popular search terms. */
  tags: { name: string }[]
  dicts: { pf?: string[] }
  /** Null until the user applies. */
  writer: Writer | null
}

/** Data that all star communities share. */
export const useStarIdxSrv = defineModule(
  'starIdxSrv',
  () => ({ config: { tags: [], dicts: {}, writer: null } as CommunityConfig }),
  {
    /**
     * Loads the shared configuration, including the user's application as an author. Returns whether that succeeded.
     */
    async loadConfig(): Promise<boolean> {
      const config = await call<CommunityConfig>(APIPATH.starv2_idxconfig, {}, { fail: false })
      if (!config) return false
      const dicts = withLists(config.dicts ?? {}, 'pf')
      this.initSet({ config: { ...config, dicts } })
      return true
    },

    /** Returns whether the user is a certified author of original works. */
    isWriter(): boolean {
      return this.config.writer?.status === CERTIFIED
    },

    doWriter: (application: WriterApplication) =>
      write(APIPATH.starv2_idxwriter, application, { fail: '原创作者提交审核发生异常' }),

    /** Loads the profile of a fan. It isn't stored here, because the pages of several fans can be open at once. */
    async loadProfile(args: { userid: number }): Promise<FanProfile | undefined> {
      const found = await call<{ user?: FanProfile }>(APIPATH.starv2_idxprofile, args, {
        fail: false,
      })
      const { user } = found ?? {}
      return user && { ...user, stats: user.stats ?? { likes: 0 } }
    },

    /** Recalculates the user's support for a star, and returns the total in yuan. */
    async payReset(args: { starid: number }): Promise<string | false> {
      const reply = await call<{ amount?: number }>(APIPATH.user_payreset, args, { fail: false })
      return !!reply && formatPrice(reply.amount || 0)
    },
  },
)
