import { APIPATH } from '@/libs/config'
import { BUSY, call, clone, dayInChina, submit, type ApiReply } from '@/libs/core'
import { getStorage, setStorage } from '@/platform/storage'
import type { PagingArgs } from '../defineModule'
import { definePart } from '../part'
import type { JoinedStar, LevelEntry } from '../userRecord'
import { wallet } from './wallet'

declare module '@/platform/storage' {
  interface Stored {
    /** Position of the current star. */
    _midstar_: number
  }
}

/** Position of the current star, kept across restarts. */
const MIDSTAR = '_midstar_'

/** The star at the stored position, when the user still has that many. */
export function storedIndex(stars: JoinedStar[]): number {
  const index = Number(getStorage(MIDSTAR))
  return Number.isInteger(index) && index > 0 && index < stars.length ? index : 0
}

/** The stars that the user joined. */
export const stars = definePart(
  () => ({
    /** Position of the current star in `stars`. */
    index: 0,
    /** Null until they are known. */
    stars: null as JoinedStar[] | null,
    levelLogs: [] as LevelEntry[],
  }),
  {
    async loadStars(): Promise<boolean> {
      const reply = await call<{ stars: JoinedStar[] }>(APIPATH.starv2_minestars)
      if (reply) this.initSet({ stars: reply.stars ?? [] })
      return !!reply
    },

    /** The star whose community the user is in. */
    currentStar(): JoinedStar | undefined {
      return this.stars?.[this.index]
    },

    /** Sets the current star; a choice that the user does not have changes nothing. */
    midStar({ idx }: { idx: number }) {
      if (!this.stars?.[idx]) return
      this.index = idx
      setStorage(MIDSTAR, idx)
    },

    /** Joins these stars and leaves all others. The first becomes the current one. */
    async join({ starids }: { starids: string }): Promise<boolean> {
      const fail = '目前网络拥堵,请重试'
      const reply = await submit<{ stars: JoinedStar[] }>(
        APIPATH.starv2_minejoin,
        { starids },
        { fail },
      )
      if (!reply) return false
      this.initSet({ index: 0, stars: reply.stars ?? [] })
      this.midStar({ idx: 0 })
      return true
    },

    /** Turns the check-in reminder of the current star on or off. */
    doSignTip() {
      const star = this.currentStar()
      if (star) star.signtip = Number(star.signtip) === 1 ? 0 : 1
    },

    /** Checks in for a star; `id` is the membership. */
    async loadSigned(star: {
      starid: number
      id: number
    }): Promise<(ApiReply & { coins: number; lxsigns: number }) | false> {
      const reply = await submit<{ coins: number; lxsigns: number }>(APIPATH.starv2_dailysign, star)
      if (!reply) return false
      this.signState({ rstarid: star.id, lxsigns: reply.lxsigns })
      this.addKivBi(Number(reply.coins) || 0)
      return reply
    },

    /** Marks today's check-in for a star. */
    signState({ rstarid, lxsigns }: { rstarid: number; lxsigns: number }) {
      const stars = clone(this.stars)
      const star = stars?.find(({ id }) => id === rstarid)
      if (!star) return
      star.signeds = Number.parseInt(String(star.signeds), 10) + 1
      star.lxsigns = lxsigns > 0 ? lxsigns : 1
      star.signsmd = dayInChina()
      this.stars = stars
    },

    /** How a fan's score for a star came about. */
    loadLevelLogs(args: PagingArgs & { userid: number; starid: number }) {
      return this.loadRows('levelLogs', APIPATH.user_level_logs, args, {
        place: 'start',
        fail: BUSY,
      })
    },
  },
  wallet,
)
