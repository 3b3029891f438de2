import { APIPATH } from '@/libs/config'
import { BUSY, call, write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { Guesses } from './guessRecord'

/** Measures of a star: purchases of their fans (1), activity of their fans (2), public attention (3). */
export type Measure = 1 | 2 | 3

/** Grades from S (0) to D (4). Each one has three levels. */
export type Grade = 0 | 1 | 2 | 3 | 4

export interface ShowStar {
  starid: number
  star: string
  avatar: string
}

export interface TalentShow {
  id: number
  /** Label for screen readers. */
  name?: string
  /** Pictures for the selected (`icon`) and the unselected state (`gicon`). */
  icon: string
  gicon: string
  /** The contestants. */
  stars: ShowStar[]
}

/** Scores by measure, averaged over half a year. */
export interface RankedStar extends ShowStar {
  gscore: number
  hscore: number
  fscore: number
}

/** Levels by measure, from 1 (best) to 15; 0 for none. `starshowLevel` contains their names. */
export interface GradedStar extends ShowStar {
  glevel: number
  hlevel: number
  flevel: number
}

export interface StarFigures extends RankedStar, GradedStar {
  /** Overall level of the three measures. */
  level: number
  /** By measure: the place among all stars, and the stars with similar results. */
  nearby?: Partial<Record<Measure, { rank?: number; nstars?: { star: string }[] }>>
  /** The talent show in which the star takes part. */
  tag?: { id?: number; icon: string }
  /** Places in the rankings of other platforms; 0 for none. */
  attchs?: { rank: number; name: string }[]
}

export interface MonthValue {
  /** Number of the month. In the figures of a whole year, it is the month's name. */
  name: string
  value: number
}

export interface MonthlyFigures {
  /** Values of the star, and average values of all stars. */
  list: [own: MonthValue[], industry: MonthValue[]]
  /** Averages of the star, of all stars on the same level, and of all stars. */
  stats: { avgscore: number; lavgscore: number; havgscore: number }
}

/** A fan station in the ranking of its star. Without a `userid`, it has no account in this app. */
export interface RankedStation {
  userid?: number
  avatar: string
  name: string
}

/** Ratings of stars, talent shows, and the guesses about them. */
export const useStarshowSrv = defineModule(
  'starshowSrv',
  () => ({
    /** The talent shows. */
    tags: [] as TalentShow[],
    /** The star that was loaded last. */
    star: null as StarFigures | null,
    /** Stars by grade. */
    lstars: { 0: [], 1: [], 2: [], 3: [], 4: [] } as Record<Grade, GradedStar[]>,
    /** Stars by measure, the best first. */
    rank: { 1: [], 2: [], 3: [] } as Record<Measure, RankedStar[]>,
    stationsites: [] as RankedStation[],
    /** Subjects to guess, by id of the talent show. */
    jclist: {} as Guesses,
    /** Stars that the user has picked for a guess, by subject id. */
    selectStar: {} as Record<number, ShowStar[]>,
  }),
  {
    getMain(args: PagingArgs = {}) {
      const shape = (show: TalentShow) => ({ ...show, stars: show.stars ?? [] })
      const options = { from: 'tags', shape, fail: BUSY, onePage: true }
      return this.loadRows('tags', APIPATH.starshow_main, args, options)
    },

    async getDetail(args: { starid: number }): Promise<StarFigures | undefined> {
      const reply = await call<{ star: StarFigures }>(APIPATH.starshow_detail, args)
      if (reply) this.star = reply.star
      return reply?.star
    },

    /** Returns the figures of a star. Sends no request if they were loaded last. */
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
      const options = { fail: BUSY, onePage: true }
      return this.loadRows('stationsites', APIPATH.starshow_sites, args, options)
    },

    /** Loads a star's last six months by one measure. The result isn't stored here. */
    async getStats(args: { starid: number; lptype: Measure }): Promise<MonthValue[] | undefined> {
      const body = { ...args, limit: 6 }
      return (await call<{ list: MonthValue[] }>(APIPATH.starshow_stats, body))?.list
    },

    /** Loads a star's last twelve months of one figure. The result isn't stored here. */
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

    /** Stakes shares on the stars that the user has picked for a subject. */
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
