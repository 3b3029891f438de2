import { APIPATH } from '@/libs/config'
import { write } from '@/libs/core'
import { withDefaults } from '@/libs/withDefaults'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { JoinedStar } from '@/state/userRecord'
import type { ReviewCase } from './reviewCase'

/** A fan who votes on suggestions, with the number of votes. */
export interface Reviewer {
  userid: number
  user: { nick: string; avatar: string }
  juages: number
}

export interface OwnRulings {
  user?: { userid: number; nick: string; avatar: string }
  /** Starts at 1. */
  rank: number
  juages: number
  /** Shown at the top of the ranking. */
  juagesStat?: number
}

/** A vote on a suggestion: 1 for it, 2 against it, 0 to skip it. A skipped suggestion is shown again later. */
export type Ruling = 0 | 1 | 2

export interface CaseFilter extends PagingArgs {
  /** Ids of the stars that the user has joined. */
  starids: number[]
}

/** Returns the ids of the joined stars. The user only votes on suggestions for these stars. */
export const starIds = (stars: readonly JoinedStar[] | null): number[] =>
  (stars ?? []).filter(Boolean).map(({ starid }) => starid)

/** Number of suggestions per request. */
const LIMIT = 16

/** A suggestion may come without its current or its suggested data. */
const CASES = {
  shape: (item: ReviewCase): ReviewCase => withDefaults(item, { odatas: {}, datas: {} }),
}

/** The patrol group: fans vote on changes that other fans have suggested. */
export const useTaskSrv = defineModule(
  'taskSrv',
  () => ({
    /** The fans with the most votes. */
    ranks: [] as Reviewer[],
    mine: null as OwnRulings | null,
    /** The user's own suggestions. */
    mytasks: [] as ReviewCase[],
    /** Suggestions that the user can vote on. */
    optasks: [] as ReviewCase[],
  }),
  {
    loadRank(args: PagingArgs = {}) {
      return this.loadRows('ranks', APIPATH.starv2_taskranks, args, {
        onReply: ({ mine }: { mine?: OwnRulings }) => void (this.mine = mine ?? this.mine),
      })
    },

    loadMyTask(args: CaseFilter) {
      return this.loadRows('mytasks', APIPATH.starv2_taskmytasks, { limit: LIMIT, ...args }, CASES)
    },

    loadOpTask(args: CaseFilter) {
      return this.loadRows('optasks', APIPATH.starv2_taskoptasks, { limit: LIMIT, ...args }, CASES)
    },

    loadDoTask(args: { taskid: number; starid: number; status: Ruling; idx: number }) {
      return write(APIPATH.starv2_taskdotasks, args)
    },
  },
)
