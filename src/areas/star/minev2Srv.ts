import { APIPATH } from '@/libs/config'
import { ask, submit, succeeded, write, type ApiReply } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { Hideable } from './posted'

/** A fan whom the user follows. */
export interface Friend {
  touserid: number
  user: { avatar: string; nick: string; motto?: string }
}

/** How many pictures the user may still post. */
export interface PostingQuota {
  /** Maximum number of pictures in one post. */
  each?: number
  /** Number of pictures left for today, and the message to show when it is 0. */
  lnums: number
  tips?: string
}

const options = { fail: '目前网络拥堵,请重试.' }

/** The user's own actions in the star communities, such as following fans and hiding posts. */
export const useMinev2Srv = defineModule('minev2Srv', () => ({ friends: [] as Friend[] }), {
  loadFriends(args: PagingArgs & { isfocus?: 0 | 1 } = {}) {
    return this.loadRows('friends', APIPATH.starv2_myfriends, { isfocus: 1, ...args })
  },

  spliceFriends(index: number) {
    // The list may have been reloaded and be shorter now. An index past its end removes nobody.
    this.friends = this.friends.filter((_, at) => at !== index)
  },

  /** Follows (1) or unfollows (0) a user. */
  doFriends: (body: { isfocus: 0 | 1; touserid: number }) =>
    write(APIPATH.starv2_dofriends, body, options),

  /** Shows (1) or hides (0) the user's support in the rankings of a star. */
  openStats: (body: { starid: number; isopen: 0 | 1 }) =>
    write(APIPATH.starv2_mineisopen, body, options),

  /** Hides a picture or an anonymous post from the user's own lists. */
  doFilter: (body: { starid: number; refid: number; reftype: Hideable }) =>
    write(APIPATH.starv2_minefilter, body, options),

  async mediaStats(body: { issite: 0 | 1 }): Promise<(ApiReply & PostingQuota) | false> {
    const reply = await ask<PostingQuota>(APIPATH.starv2_minestats, body)
    return succeeded(reply) && reply
  },

  /** Pays for the original of a picture and returns its URL. */
  async doDownLoad(body: { mediaid: number }): Promise<string | false> {
    const reply = await submit<{ link: string }>(APIPATH.starv2_download, body, options)
    return reply?.link ?? false
  },
})
