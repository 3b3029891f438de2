import { APIPATH } from '@/libs/config'
import { write } from '@/libs/core'
import type { PictureSize } from '@/state/configSrv'
import { defineModule, type PagingArgs } from '@/state/defineModule'

export interface MallGoods {
  id: number
  name: string
  ads: string
  adssize?: PictureSize | null
  /** A page of its own; without one the goods page shows it. */
  link?: string
  shop?: { logo: string; name: string }
}

/** A shop whose new goods the user is told of. */
export interface SubscribedShop {
  id: number
  name: string
  avatar: string
  activitys: number
  subscribs?: number
}

const fail = '网络发送抖动,请重试.'

/** The official mall. */
export const useMallSrv = defineModule('mallSrv', () => ({ subscribs: [] as SubscribedShop[] }), {
  loadMySubscribs(args: PagingArgs = {}) {
    return this.loadRows('subscribs', APIPATH.small_mysubscribs, args, { place: 'start', fail })
  },

  /** Subscribes to a shop (1) or no longer (0). */
  doSubscrib: (body: { status: 0 | 1; shopid: number }) =>
    write(APIPATH.small_subscrib, body, { fail }),
})
