import { APIPATH } from '@/libs/config'
import {
  ask,
  BUSY,
  getToken,
  isInterrupted,
  showToast,
  succeeded,
  resumeAfterSignIn,
  type CallOptions,
} from '@/libs/core'
import { setWriter } from '@/libs/core/once'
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

/** Numbers of the last request for the user and of the last response used. Older responses are ignored. */
let asked = 0
let answered = 0
/**
 * Simultaneous loads share one request. When the app returns to the front, both the app and the current page reload the
 * user.
 */
let begun: Promise<boolean> | undefined

/** The signed-in user with everything that belongs to them. */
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
    /** State of the newest request for the user. Empty before it and after a success. */
    userState: '' as '' | 'loading' | 'failed',
    /** Results of the global search. Null while it runs. */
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

    /** Loads all data of the user and replaces it in one step. Returns whether it succeeded. */
    loadUser(options?: CallOptions): Promise<boolean> {
      begun ??= this.fetchUser(options)
      queueMicrotask(() => (begun = undefined))
      return begun
    },

    async fetchUser(options?: CallOptions): Promise<boolean> {
      if (!getToken()) return false
      const turn = ++asked
      this.userState = 'loading'
      const reply = await ask<UserReply>(
        APIPATH.user_basic,
        { vernew: 1 },
        { ...options, latest: true },
      )
      const isLoaded = succeeded(reply) && !!reply.user
      // The user may have signed out in the meantime.
      if (turn === asked && getToken()) this.userState = isLoaded ? '' : 'failed'
      if (!isLoaded) return false
      if (turn < answered) return true
      answered = turn
      const { user, config, idcard, station } = reply
      resumeAfterSignIn(user.id === this.mine.id)
      const stars = reply.stars ?? []
      const current = this.currentStar()?.starid
      keepCartsFor(user.id)
      setWriter(user.id)
      this.initSet({
        mine: toUser({ avatar: '', alipay: '', ...user }),
        config: { ...config, webims: config?.webims ?? 0 },
        index: storedIndex(stars),
        idcard: idcard ? toIdCard(idcard) : null,
        station: station ? toStation(station) : null,
        stars,
      })
      // The position of the current star changes if the user has left another star on another phone.
      this.midStar({ idx: stars.findIndex(({ starid }) => starid === current) })
      return true
    },

    /**
     * Returns whether the data of a signed-in user hasn't arrived yet. Until then, no page knows whether they have a
     * star or a phone number. `<UserPlaceholder>` stands in for what depends on it.
     */
    isPending(): boolean {
      return !this.mine.id && (!!this.userState || !!getToken())
    },

    /**
     * Loads the user if that hasn't happened yet, for pages that may open right after the launch. After an interrupted
     * sign-in, somebody else may have signed in.
     */
    async needUser() {
      if (!this.mine.id || isInterrupted()) await this.loadUser()
    },

    /** Waits for the user after a tap. Returns false, with a message, if nothing is known about them. */
    async hasUser(): Promise<boolean> {
      if (!this.mine.id) await this.loadUser({ handlesFailure: true })
      if (!this.mine.id && getToken()) showToast(BUSY)
      return !!this.mine.id
    },

    /**
     * Changes some fields of the user. The service replaces the whole record, so it is reloaded first: the user may
     * have changed other fields on another phone.
     */
    async editInfo(change: Partial<User>): Promise<boolean> {
      const isLoaded = await this.loadUser({ handlesFailure: true })
      if (isLoaded) return this.sendInfo(change)
      // If the sign-in has expired, the user has already seen a message about it.
      if (!isInterrupted()) showToast(EDIT_FAILED)
      return false
    },

    /* Public data */

    /** Runs the global search. Returns the number of results by kind, or 0 if there are none. */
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

    /** Loads the floating advert. */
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
