import { APIPATH } from '@/libs/config'
import { MOST_ROWS } from '@/libs/constants'
import { BUSY, call, write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { Guesses } from './guessRecord'

/** What a star is rated by: what fans buy (1), how active they are (2), how much is heard of the star (3). */
export type Measure = 1 | 2 | 3

/** The grades from S to D; each has three levels. */
export type Grade = 0 | 1 | 2 | 3 | 4

export interface ShowStar {
  starid: number
  star: string
  avatar: string
}

export interface TalentShow {
  id: number
  /** Said to who listens to the screen. */
  name?: string
  /** Its picture while it is chosen, and while it is not. */
  icon: string
  gicon: string
  /** Who takes part. */
  stars: ShowStar[]
}

/** Averages of half a year, by measure. */
export interface RankedStar extends ShowStar {
  gscore: number
  hscore: number
  fscore: number
}

/** Levels from 1, the best, to 15, by measure; 0 is none. `starshowLevel` has their names. */
export interface GradedStar extends ShowStar {
  glevel: number
  hlevel: number
  flevel: number
}

export interface StarFigures extends RankedStar, GradedStar {
  /** Of all three together. */
  level: number
  /** By measure: the place among all stars, and who is about as good. */
  nearby?: Partial<Record<Measure, { rank?: number; nstars: { star: string }[] }>>
  /** The talent show in which the star takes part. */
  tag?: { id?: number; icon: string }
  /** Places on outside platforms; 0 is none. */
  attchs?: { rank: number; name: string }[]
}

export interface MonthValue {
  /** The number of the month; among the figures of a year its name. */
  name: string
  value: number
}

export interface MonthlyFigures {
  /** Of the star, and of all stars on average. */
  list: [own: MonthValue[], industry: MonthValue[]]
  /** Averages of the star, of those of its level, and of all. */
  stats: { avgscore: number; lavgscore: number; havgscore: number }
}

/** A fan station among those of its star. Without a user it is none of this app. */
export interface RankedStation {
  userid?: number
  avatar: string
  name: string
}

/** How stars do, above all those of talent shows, and what people guess about them. */
export const useStarshowSrv = defineModule(
  'starshowSrv',
  () => ({
    /** The talent shows. */
    tags: [] as TalentShow[],
    /** The star looked at last. */
    star: null as StarFigures | null,
    /** Stars by their grade. */
    lstars: { 0: [], 1: [], 2: [], 3: [], 4: [] } as Record<Grade, GradedStar[]>,
    /** All stars by measure, the best first. */
    rank: { 1: [], 2: [], 3: [] } as Record<Measure, RankedStar[]>,
    stationsites: [] as RankedStation[],
    /** What can be guessed, by talent show. */
    jclist: {} as Guesses,
    /** The stars that the user has picked for a guess, by its subject. */
    selectStar: {} as Record<number, ShowStar[]>,
  }),
  {
    getMain(args: PagingArgs = {}) {
      const paged = { limit: MOST_ROWS, ...args }
      return this.loadRows('tags', APIPATH.starshow_main, paged, { from: 'tags', fail: BUSY })
    },

    async getDetail(args: { starid: number }): Promise<StarFigures | undefined> {
      const reply = await call<{ star: StarFigures }>(APIPATH.starshow_detail, args)
      if (reply) this.star = reply.star
      return reply?.star
    },

    /** The figures of a star, without a request for the one looked at last. */
    async findDetail(args: { starid: number }): Promise<StarFigures | undefined> {
      return this.star?.starid === args.starid ? this.star : this.getDetail(args)
    },

    getGroup(args: PagingArgs & { lvtype: Grade }) {
      return this.loadRows(['lstars', args.lvtype], APIPATH.starshow_groupby, args, {
        from: 'lstars',
        fail: BUSY,
      })
    },

    getRank(args: PagingArgs & { lptype: Measure }) {
      return this.loadRows(['rank', args.lptype], APIPATH.starshow_rank, args, {
        fail: BUSY,
      })
    },

    getSites(args: PagingArgs & { starid: number }) {
      const paged = { limit: MOST_ROWS, ...args }
      return this.loadRows('stationsites', APIPATH.starshow_sites, paged, { fail: BUSY })
    },

    /** The last months of a star by one measure, for whoever asks. */
    async getStats(args: { starid: number; lptype: Measure }): Promise<MonthValue[] | undefined> {
      const body = { ...args, limit: 6 }
      return (await call<{ list: MonthValue[] }>(APIPATH.starshow_stats, body))?.list
    },

    /** A year of one kind of figures, for whoever asks. */
    getMonthly(args: {
      starid: number
      ostype: number
      lptype: Measure
      level: number
    }): Promise<MonthlyFigures | undefined> {
      return call<MonthlyFigures>(APIPATH.starshow_monthly, { ...args, limit: 12 })
    },

    async getGuesses(): Promise<boolean> {
      const reply = await call<{ jclist?: Guesses }>(APIPATH.guess_subject, {}, { fail: false })
      if (reply) this.jclist = reply.jclist ?? {}
      return !!reply
    },

    /** Stakes shares on the stars that were picked for a subject. */
    async guess(args: { tagid: number; id: number; nsize: number }): Promise<boolean> {
      const starids = (this.selectStar[args.id] ?? []).map(({ starid }) => starid)
      const fail = '网络发送异常,请重试'
      if (!(await write(APIPATH.guess_main, { ...args, starids }, { fail }))) return false
      this.selectStar = {}
      return true
    },
  },
  { shared: ['tags', 'star', 'lstars', 'rank', 'stationsites', 'jclist'] },
)
