import { APIPATH } from '@/libs/config'
import { call, randStr, submit, succeeded, write } from '@/libs/core'
import { defineModule } from '@/state/defineModule'
import type { DayAmount, ProjectAmount } from './ledgerCharts'

/** What the money of a station is for. Its colour marks it in lists and charts. */
export interface LedgerProject {
  id: number
  /** The mark of its last change. */
  edits?: number
  name: string
  color: string
  remark: string
}

export interface LedgerStats {
  avatar: string
  name: string
  /** What is left, in yuan. */
  lastAmount: number
  /** 1 for everybody, 0 for those whom the station invites. */
  isopenbill: number
  /** How many are invited, and how many projects there are. */
  prjusers: number
  projects: number
  /** Address of the table to fill in. */
  tpl: string
}

/** What the pages of a ledger begin with. One that is closed to the user shows nothing. */
export type Ledger =
  { closed: true } | { closed: false; stats: LedgerStats; projects: LedgerProject[] }

/** An entry in the list. What came in is above 0. */
export interface EntryRow {
  id: number
  day: string
  amount: number
  /** Name and colour of its project; empty when that is gone. */
  project: string
  color: string
  remark: string
}

export interface EntrySums {
  income: number
  payout: number
}

export interface Entry {
  id: number
  /** The mark of its last change. */
  edits?: number
  projectid: number
  addtime: number
  amount: number
  /** Who wrote it down. */
  nick: string
  remark: string
  thumbs: string[]
  comments: number
}

/** An entry as it is saved; without a `prjbillid` it is a new one. */
export interface SavedEntry extends Pick<
  Entry,
  'edits' | 'projectid' | 'amount' | 'nick' | 'remark'
> {
  prjbillid: number
  addtime: string
  thumbs: string[]
}

export interface Reader {
  id: number
  user: { id: number; nick: string; avatar: string }
  /** How often they have come, and when last. */
  times: number
  lsttime: string
}

export interface LedgerStation {
  id: number
  avatar: string
  name: string
  bills: number
  isopenbill: number
}

type OfStation = { sid: number }
type Days = OfStation & { symd: string; eymd: string }

/** The user may not see the ledger. */
const CLOSED = 30999
const fail = '网络出现了波动,请重试'
const save = (path: string, body: object) => write(path, body, { fail })

/** The lists of a ledger. Each belongs to the page that shows it. */
export const LEDGER_LISTS = {
  entries: APIPATH.bills_list,
  readers: APIPATH.bills_users,
  comments: APIPATH.bills_comments,
  stations: APIPATH.bills_stations,
} as const

/** The accounts that a fan station keeps for everybody to see. */
export const useBillSrv = defineModule('billSrv', () => ({}), {
  /** `isvisit` tells the station that one of its readers has come. */
  async loadStats(args: OfStation & { isvisit?: 1 }): Promise<Ledger | undefined> {
    const reply = await call<{ stats: LedgerStats; projects: LedgerProject[] | null }>(
      APIPATH.bills_stats,
      args,
      { fail, answer: CLOSED },
    )
    if (succeeded(reply)) {
      return { closed: false, stats: reply.stats, projects: reply.projects ?? [] }
    }
    return reply && { closed: true }
  },

  setBillState: (body: OfStation & { isopen: number }) => save(APIPATH.bills_state, body),

  /* Entries. */

  async loadBillDetail(args: OfStation & { prjbillid: number }): Promise<Entry | undefined> {
    const reply = await call<{ datas: Entry }>(APIPATH.bills_detail, args, { fail: false })
    return reply?.datas && { ...reply.datas, thumbs: reply.datas.thumbs ?? [] }
  },

  editBillInfo: (body: OfStation & SavedEntry) => save(APIPATH.bills_edit, body),

  deleteBillInfo: (body: OfStation & { prjbillid: number }) => save(APIPATH.bills_delete, body),

  /** Gives the address of the page that takes a filled table. */
  async editPlusLink(args: OfStation): Promise<string | undefined> {
    return (await submit<{ link: string }>(APIPATH.bills_editplus, args, { fail }))?.link
  },

  /* Projects. */

  editProjectInfo: (body: OfStation & { projectid: number } & Omit<LedgerProject, 'id'>) =>
    save(APIPATH.bills_editproject, body),

  deleteProject: (body: OfStation & { projectid: number }) =>
    save(APIPATH.bills_deleteproject, body),

  /* Readers. */

  /** Gives a link that lets so many people in, for so many hours. */
  async getPrjUserLink(args: OfStation & { hours: string; times: string }) {
    const invitation = { ...args, code: randStr(8) }
    return (await submit<{ link: string }>(APIPATH.bills_invite, invitation, { fail }))?.link
  },

  joinPrjUser: (body: OfStation & { s: string }) => save(APIPATH.bills_join, body),

  deletePrjUser: (body: OfStation & { id: number }) => save(APIPATH.bills_deleteuser, body),

  /* Comments. */

  /** Gives the id of what was said. */
  async doPubComment(comment: object): Promise<number | undefined> {
    return (await submit<{ id: number }>(APIPATH.bills_comment, comment, { fail }))?.id
  },

  deleteComments: (body: { id: number; billid: number }) => save(APIPATH.bills_deletecomment, body),

  /* Charts. */

  async loadPieStats(args: Days): Promise<ProjectAmount[] | undefined> {
    return (await call<{ list: ProjectAmount[] }>(APIPATH.bills_piestats, args, { fail }))?.list
  },

  async loadLineStats(args: Days): Promise<DayAmount[] | undefined> {
    return (await call<{ list: DayAmount[] }>(APIPATH.bills_linestats, args, { fail }))?.list
  },
})
