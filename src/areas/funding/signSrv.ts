import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import { withDefaults } from '@/libs/withDefaults'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import { withCode } from './openingCode'
import { rows } from './projectRecord'

const fail = '网络出现了波动,请重试'

interface Counts {
  /** Number of check-in days: all of them, and consecutive ones up to now. */
  tstats: number
  lstats: number
}

/** A user in the list of a check-in project. */
export interface CheckInRow extends Counts {
  userid: number
  user: { avatar: string; nick: string }
  /** Time of the last check-in. */
  stime: number
}

export interface CheckInDay {
  /** The day in the format 20261223. */
  symd: string
  /** Not 0 if the user has checked in. */
  stats: number
  /** -1 if the day doesn't count. */
  issign: number
}

/** The user's own check-ins in a project. */
export interface OwnCheckIns extends Counts {
  /** Share of other users with fewer check-ins, as text. */
  ratio: string
  amount: number
  /** Whole weeks, starting on a Monday. */
  sign: { title: string; list: CheckInDay[] }
}

/** Amounts and numbers of users per day. */
export interface DailyFigures {
  categories: string[]
  series: { paystats: number[]; signstats: number[] }
}

/** Check-in projects. Actions for a single record return it and store nothing. */
export const useSignSrv = defineModule('signSrv', () => ({ list: [] as CheckInRow[] }), {
  loadList(args: PagingArgs & { id: number; bmtype: number }) {
    return this.loadRows('list', APIPATH.daysign_dolist, withCode(args))
  },

  async loadMines(args: { id: number }): Promise<OwnCheckIns | undefined> {
    const options = { fail, scramble: false, handlesFailure: true }
    const reply = await call<{ stats: OwnCheckIns }>(APIPATH.daysign_mine, withCode(args), options)
    if (!reply?.stats) return undefined
    const { sign, ...counts } = reply.stats
    return { ...counts, sign: { ...sign, list: rows(sign?.list) } }
  },

  async loadStats(args: { id: number }): Promise<DailyFigures | undefined> {
    const path = APIPATH.daysign_stats
    const reply = await call<{ stats: DailyFigures }>(path, withCode(args), { fail })
    if (!reply?.stats) return undefined
    const { categories, series } = reply.stats
    return {
      categories: categories ?? [],
      series: withDefaults(series, { paystats: [], signstats: [] }),
    }
  },
})
