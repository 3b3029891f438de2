import { APIPATH } from '@/libs/config'
import {
  ask,
  askLatest,
  getToken,
  showToast,
  succeeded,
  resumeAfterSignIn,
  type CallOptions,
} from '@/libs/core'
import { keepCartsFor } from '@/libs/leftovers'
import { defineModule } from './defineModule'
import type { SearchHits } from './searchHits'
import { addresses } from './user/addresses'
import { notices } from './user/notices'
import { orders } from './user/orders'
import { EDIT_FAILED, profile } from './user/profile'
import { stars, storedIndex } from './user/stars'
import { stations } from './user/stations'
import { wallet } from './user/wallet'
import { toIdCard, toStation, toUser, type Advert, type User, type UserReply } from './userRecord'

export type { OrderAnswer } from './user/orders'

/** The loads of the user are counted: an answer that comes after that of a later one is dropped. */
let asked = 0
let answered = 0
/** Loads that begin in one moment share an answer: at a return the app and the page in front both want it. */
let begun: Promise<boolean> | undefined

/** The signed-in user: who they are, what they own, and what they may do. */
export const useUserSrv = defineModule(
  'userSrv',
  () => ({
    ...profile.state(),
    ...wallet.state(),
    ...addresses.state(),
    ...orders.state(),
    ...notices.state(),
    ...stars.state(),
    ...stations.state(),
    /** Null while a search runs. */
    gsets: {} as { [Kind in keyof SearchHits]?: SearchHits[Kind][] | null } | null,
    floatAd: null as Advert | null,
  }),
  {
    ...profile.actions,
    ...wallet.actions,
    ...addresses.actions,
    ...orders.actions,
    ...notices.actions,
    ...stars.actions,
    ...stations.actions,

    /** Loads everything about the user, in one step or not at all. Gives whether it came. */
    loadUser(options?: CallOptions): Promise<boolean> {
      begun ??= this.fetchUser(options)
      queueMicrotask(() => (begun = undefined))
      return begun
    },

    async fetchUser(options?: CallOptions): Promise<boolean> {
      if (!getToken()) return false
      const turn = ++asked
      const reply = await askLatest<UserReply>(APIPATH.user_basic, { vernew: 1 }, options)
      if (!succeeded(reply) || !reply.user) return false
      if (turn < answered) return true
      answered = turn
      const { user, config, idcard, station } = reply
      resumeAfterSignIn(user.id === this.mine.id)
      const stars = reply.stars ?? []
      const current = this.currentStar()?.starid
      keepCartsFor(user.id)
      this.initSet({
        mine: toUser({ avatar: '', alipay: '', ...user }),
        config: { ...config, webims: config?.webims ?? 0 },
        index: storedIndex(stars),
        idcard: idcard ? toIdCard(idcard) : null,
        station: station ? toStation(station) : null,
        stars,
      })
      // On another phone the user may have left one that stood before it.
      this.midStar({ idx: stars.findIndex(({ starid }) => starid === current) })
      return true
    },

    /** For a page that may open before the launch has loaded the user. */
    async needUser() {
      if (!this.mine.id) await this.loadUser()
    },

    /** Changes some of the user's own data. The rest stays as it is now: another phone may have changed it. */
    async editInfo(change: Partial<User>): Promise<boolean> {
      if (await this.loadUser()) return this.sendInfo({ ...this.mine, ...change })
      showToast(EDIT_FAILED)
      return false
    },

    /* For everybody. */

    /** Searches everything. Gives the number of hits by kind, 0 for none at all. */
    async loadGSearch({ query }: { query: string }): Promise<Record<string, number> | 0 | false> {
      const found = await this.loadRecord(
        'gsets',
        APIPATH.index_gsearch,
        { query },
        { from: 'list', fail: '网络抖动了一下,请重试!' },
      )
      if (!found) return false
      const counts = Object.entries(this.gsets ?? {}).map(
        ([kind, hits]) => [kind, hits?.length ?? 0] as const,
      )
      return counts.some(([, count]) => count) ? Object.fromEntries(counts) : 0
    },

    /** Loads the advert that floats over some pages. */
    async loadfloatAD() {
      const reply = await ask<{ ads: Advert[] }>(
        APIPATH.ads_lists,
        { ostype: 2 },
        { handlesFailure: true },
      )
      if (succeeded(reply) && reply.ads?.length) this.initSet({ floatAd: reply.ads[0] })
    },
  },
  { shared: ['floatAd'] },
)
