import { APIPATH } from '@/libs/config'
import { write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { JoinedStar } from '@/state/userRecord'
import type { ReviewCase } from './reviewCase'

/** Somebody who rules on suggestions, with the number of their rulings. */
export interface Reviewer {
  userid: number
  user: { nick: string; avatar: string }
  juages: number
}

export interface OwnRulings {
  user?: { userid: number; nick: string; avatar: string }
  /** From 1 on. */
  rank: number
  juages: number
  /** Shown at the top of the board. */
  juagesStat?: number
}

/** A ruling is for the suggestion (1), against it (2), or none: the case comes again. */
export type Ruling = 0 | 1 | 2

export interface CaseFilter extends PagingArgs {
  /** The stars that the user joined. */
  starids: number[]
}

/** The stars whose cases a user sees. */
export const starIds = (stars: readonly JoinedStar[] | null): number[] =>
  (stars ?? []).filter(Boolean).map(({ starid }) => starid)

/** How many cases come at once. */
const LIMIT = 16

/** The patrol group, in which fans decide about what others suggest. */
export const useTaskSrv = defineModule(
  'taskSrv',
  () => ({
    /** Who has ruled most. */
    ranks: [] as Reviewer[],
    mine: null as OwnRulings | null,
    /** What the user has suggested. */
    mytasks: [] as ReviewCase[],
    /** What the user can rule on. */
    optasks: [] as ReviewCase[],
  }),
  {
    loadRank(args: PagingArgs = {}) {
      return this.loadRows('ranks', APIPATH.starv2_taskranks, args, {
        also: ({ mine }: { mine?: OwnRulings }) => void (this.mine = mine ?? this.mine),
      })
    },

    loadMyTask(args: CaseFilter) {
      return this.loadRows('mytasks', APIPATH.starv2_taskmytasks, { limit: LIMIT, ...args })
    },

    loadOpTask(args: CaseFilter) {
      return this.loadRows('optasks', APIPATH.starv2_taskoptasks, { limit: LIMIT, ...args })
    },

    loadDoTask(args: { taskid: number; starid: number; status: Ruling; idx: number }) {
      return write(APIPATH.starv2_taskdotasks, args)
    },
  },
)
