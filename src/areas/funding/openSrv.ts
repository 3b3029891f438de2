import type { CalendarMonth } from '@/components/time/calendar'
import { APIPATH } from '@/libs/config'
import { call, write } from '@/libs/core'
import { defineModule } from '@/state/defineModule'

/** A project that competes for a day on the splash screen. */
export interface Contender {
  id: number
  star: string
  avatar: string
  /** Number of supporters. */
  joinstat: number
}

/** Rights of the user's station for a day on the splash screen. */
export interface SplashRights {
  /** The station's project that has won a day, but has no pictures yet. */
  sitem?: { id: number; reserve: number } | null
  /** The station's star has reached the limit of days. */
  islimit: boolean
}

/** Returns the name of a month that the service sends without a title. */
const monthOf = ({ list: [first] }: CalendarMonth) =>
  String(first?.symd ?? '').replace(/^(\d{4})(\d\d).*/, '$1年$2月')

/** Days on the app's splash screen. Actions return the response and store nothing. */
export const useOpenSrv = defineModule('openSrv', () => ({}), {
  async loadReserve(args: { month: number }): Promise<CalendarMonth[] | undefined> {
    const reply = await call<{ data?: CalendarMonth[] }>(APIPATH.coopen_reserve, args)
    return reply?.data?.map((month) => ({ ...month, title: month.title || monthOf(month) }))
  },

  async loadCheck(args: { starid: number }): Promise<SplashRights | undefined> {
    const reply = await call<SplashRights>(APIPATH.coopen_check, args)
    // The id 0 means that there is no such project.
    return reply && { ...reply, sitem: reply.sitem?.id ? reply.sitem : null }
  },

  /** Loads the projects that compete for a day, with the leader first. */
  async loadStars(args: { symd: number }): Promise<Contender[] | undefined> {
    const reply = await call<{ stars?: Contender[] | null }>(APIPATH.coopen_joinStar, args)
    return reply && (reply.stars ?? [])
  },

  /** Submits the pictures for a day: one for short screens and one for tall ones. */
  doUploadAds(args: { id: number; ads: string; lads: string }) {
    return write(APIPATH.coopen_setads, args, { fail: '网络出现了波动,请重试' })
  },
})
