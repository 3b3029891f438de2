import type { CalendarMonth } from '@/components/time/calendar'
import { APIPATH } from '@/libs/config'
import { call, write } from '@/libs/core'
import { defineModule } from '@/state/defineModule'

/** A project that competes for a day of the splash screen. */
export interface Contender {
  id: number
  star: string
  avatar: string
  /** How many people support it. */
  joinstat: number
}

/** What the user's station may do about the splash screen. */
export interface SplashRights {
  /** Its project that has won a day, which wants its pictures. */
  sitem?: { id: number; reserve: number } | null
  /** Its star has had all the days that it can have. */
  islimit: boolean
}

/** Days on the app's splash screen. An action gives what came, and whoever asked keeps it. */
export const useOpenSrv = defineModule('openSrv', () => ({}), {
  async loadReserve(args: { month: number }): Promise<CalendarMonth[] | undefined> {
    return (await call<{ data: CalendarMonth[] }>(APIPATH.coopen_reserve, args))?.data
  },

  async loadCheck(args: { starid: number }): Promise<SplashRights | undefined> {
    const reply = await call<SplashRights>(APIPATH.coopen_check, args)
    // The id 0 means that the station has no such project.
    return reply && { ...reply, sitem: reply.sitem?.id ? reply.sitem : null }
  },

  /** The first one leads. */
  async loadStars(args: { symd: number }): Promise<Contender[] | undefined> {
    const reply = await call<{ stars?: Contender[] | null }>(APIPATH.coopen_joinStar, args)
    return reply && (reply.stars ?? [])
  },

  /** Hands in the pictures of a day: a short one and one for tall screens. */
  doUploadAds(args: { id: number; ads: string; lads: string }) {
    return write(APIPATH.coopen_setads, args, { fail: '网络出现了波动,请重试' })
  },
})
