import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import { withCode } from './openingCode'
import { rows } from './projectRecord'

const fail = '网络出现了波动,请重试'

interface Counts {
  /** Days with a check-in in all, and in a row up to now. */
  tstats: number
  lstats: number
}

/** Somebody in the list of a check-in project. */
export interface CheckInRow extends Counts {
  userid: number
  user: { avatar: string; nick: string }
  /** Of the newest check-in. */
  stime: number
}

export interface CheckInDay {
  /** As 20261223. */
  symd: string
  /** Set when the user has checked in. */
  stats: number
  /** -1 for a day that does not count. */
  issign: number
}

/** What the user has done in a check-in project. */
export interface OwnCheckIns extends Counts {
  /** Which part of the others they are ahead of, as a text. */
  ratio: string
  amount: number
  /** Whole weeks, from a Monday on. */
  sign: { title: string; list: CheckInDay[] }
}

/** Sums and people, day by day. */
export interface DailyFigures {
  categories: string[]
  series: { paystats: number[]; signstats: number[] }
}

/** Check-in projects. Of one thing an action gives the record, and whoever asked keeps it. */
export const useSignSrv = defineModule('signSrv', () => ({ list: [] as CheckInRow[] }), {
  loadList(args: PagingArgs & { id: number; bmtype: number }) {
    return this.loadRows('list', APIPATH.daysign_dolist, withCode(args))
  },

  async loadMines(args: { id: number }): Promise<OwnCheckIns | undefined> {
    const options = { fail, scramble: false }
    const reply = await call<{ stats: OwnCheckIns }>(APIPATH.daysign_mine, withCode(args), options)
    if (!reply?.stats) return undefined
    const { sign, ...counts } = reply.stats
    return { ...counts, sign: { ...sign, list: rows(sign?.list) } }
  },

  async loadStats(args: { id: number }): Promise<DailyFigures | undefined> {
    const path = APIPATH.daysign_stats
    return (await call<{ stats: DailyFigures }>(path, withCode(args), { fail }))?.stats
  },
})
