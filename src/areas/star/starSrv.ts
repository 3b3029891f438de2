import { APIPATH } from '@/libs/config'
import { call, write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'

/** A star in the catalogue. Unknown texts and pictures are empty. */
export interface Star {
  id: number
  star: string
  avatar: string
  cover: string
  /** 1 when the star's community is open, 0 while staff review the proposal. */
  status: number
  /** Days as 2020-05-01. An unknown day is empty or `0000-00-00`. */
  birthday: string
  hisdebut: string
  /** The name that the fans use for themselves. */
  alname: string
  /** `ostype` and `constellation` are indexes into the lists of `configSrv.stars`; 0 is none. */
  ostype: number
  constellation: number
  /** 1 male, 2 female, -1 unknown. */
  gender: number
  /** Comma-separated names. */
  occupation: string
  description: string
  /** The star's account number on Weibo, and the link to the star's super topic there. */
  weiboid: string
  superlink: string
}

/** A proposal for a new star (its id is 0), or for changes to a star's profile. */
export interface StarProposal extends Omit<Star, 'status' | 'weiboid'> {
  /** Link to the star's page on Weibo. */
  weibo: string
}

/** Returns an empty profile. */
export const unknownStar = (): Star => ({
  id: 0,
  star: '',
  avatar: '',
  cover: '',
  status: 0,
  birthday: '',
  hisdebut: '',
  alname: '',
  ostype: 1,
  constellation: 0,
  gender: -1,
  occupation: '',
  description: '',
  weiboid: '',
  superlink: '',
})

/** The catalogue of stars. */
export const useStarSrv = defineModule('starSrv', () => ({ stars: [] as Star[] }), {
  loadStars(args: PagingArgs & { query: string }) {
    return this.loadRows('stars', APIPATH.star_lstars, args, { from: 'stars' })
  },

  /** Tells whether the catalogue has a star for a search text. */
  async hasStar(query: string): Promise<boolean> {
    const body = { query, offset: 0, limit: 1 }
    const reply = await call<{ stars?: Star[] }>(APIPATH.star_lstars, body, { fail: false })
    return !!reply?.stars?.length
  },

  /** Loads the profile of a star. Returns `undefined` if that fails. */
  async loadStar(body: { starid: number }): Promise<Star | undefined> {
    const star = (await call<{ star: Star }>(APIPATH.star_star, body, { fail: false }))?.star
    return star?.id ? star : undefined
  },

  addStar: (star: StarProposal) =>
    write(APIPATH.star_addstar, star, { fail: '目前网络拥堵,请重试' }),
})
