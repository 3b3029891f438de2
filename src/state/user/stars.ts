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

const MIDSTAR = '_midstar_'

/** Returns the stored position of the current star, or 0 if it is no longer valid. */
export function storedIndex(stars: JoinedStar[]): number {
  const index = Number(getStorage(MIDSTAR))
  return Number.isInteger(index) && index > 0 && index < stars.length ? index : 0
}

/** Stars that the user has joined. */
export const stars = definePart(
  () => ({
    /** Position of the current star in `stars`. */
    index: 0,
    /** Null until loaded. */
    stars: null as JoinedStar[] | null,
    levelLogs: [] as LevelEntry[],
  }),
  {
    async loadStars(): Promise<boolean> {
      const reply = await call<{ stars: JoinedStar[] }>(APIPATH.starv2_minestars)
      if (reply) this.initSet({ stars: reply.stars ?? [] })
      return !!reply
    },

    /** Returns the star whose community the user has selected. */
    currentStar(): JoinedStar | undefined {
      return this.stars?.[this.index]
    },

    /** Selects the current star. Ignores positions without a star. */
    midStar({ idx }: { idx: number }) {
      if (!this.stars?.[idx]) return
      this.index = idx
      setStorage(MIDSTAR, idx)
    },

    /** Joins these stars and leaves all others. The first one becomes the current star. */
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

    /** Toggles the check-in reminder of the current star. */
    doSignTip() {
      const star = this.currentStar()
      if (star) star.signtip = star.signtip === 1 ? 0 : 1
    },

    /** Checks in for a star. `id` is the id of the membership. */
    async loadSigned(star: {
      starid: number
      id: number
    }): Promise<(ApiReply & { coins: number; lxsigns: number }) | false> {
      const reply = await submit<{ coins: number; lxsigns: number }>(APIPATH.starv2_dailysign, star)
      if (!reply) return false
      this.signState({ rstarid: star.id, lxsigns: reply.lxsigns })
      this.addKivBi(reply.coins || 0)
      return reply
    },

    /** Marks today's check-in for a star. */
    signState({ rstarid, lxsigns }: { rstarid: number; lxsigns: number }) {
      const stars = clone(this.stars)
      const star = stars?.find(({ id }) => id === rstarid)
      if (!star) return
      star.signeds++
      star.lxsigns = lxsigns > 0 ? lxsigns : 1
      star.signsmd = dayInChina()
      this.stars = stars
    },

    /** Loads the history of a fan's score for a star. */
    loadLevelLogs(args: PagingArgs & { userid: number; starid: number }) {
      return this.loadRows('levelLogs', APIPATH.user_level_logs, args, {
        offsetField: 'start',
        fail: BUSY,
      })
    },
  },
  wallet,
)
