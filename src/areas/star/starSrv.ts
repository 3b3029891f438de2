import { APIPATH } from '@/libs/config'
import { call, write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'

/** A star of the catalogue. Texts and pictures that nobody has given yet are empty. */
export interface Star {
  id: number
  star: string
  avatar: string
  cover: string
  /** 1 when the star's community is open, 0 while staff look at the proposal. */
  status: number
  /** Days as 2020-05-01; for no day also `0000-00-00`. */
  birthday: string
  hisdebut: string
  /** What the fans call themselves. */
  alname: string
  /** By the tables of `configSrv.stars`; 0 is none. */
  ostype: number
  constellation: number
  /** 1 male, 2 female, -1 when nobody has said. */
  gender: number
  /** Names, joined by commas. */
  occupation: string
  description: string
  /** The star's account number on Weibo, and the link of the super topic there. */
  weiboid: string
  superlink: string
}

/** What people propose: a new star (its id is 0), or changes to the profile of one. */
export interface StarProposal extends Omit<Star, 'status' | 'weiboid'> {
  /** The link of the star's page on Weibo. */
  weibo: string
}

/** A star of whom nothing is known yet. */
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

  /** The profile of one star, if it could be had. */
  async loadStar(body: { starid: number }): Promise<Star | undefined> {
    return (await call<{ star: Star }>(APIPATH.star_star, body, { fail: false }))?.star
  },

  addStar: (star: StarProposal) =>
    write(APIPATH.star_addstar, star, { fail: '目前网络拥堵,请重试' }),
})
