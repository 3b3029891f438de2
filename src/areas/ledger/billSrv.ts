import { APIPATH } from '@/libs/config'
import { call, NO_ACCESS, randStr, submit, succeeded, write } from '@/libs/core'
import { withDefaults } from '@/libs/withDefaults'
import { defineModule } from '@/state/defineModule'
import type { DayAmount, ProjectAmount } from './ledgerCharts'

/** Purpose for which a station collects and spends money. Lists and charts mark it with its colour. */
export interface LedgerProject {
  id: number
  /** Revision of the project. The service refuses a change if somebody else has made one since this revision. */
  edits?: number
  name: string
  color: string
  remark: string
}

export interface LedgerStats {
  avatar: string
  name: string
  /** Balance in yuan. If it is missing, the page shows `¥--`, because 0 would be wrong. */
  lastAmount?: number
  /** 1 if everybody may see the ledger, 0 if only invited readers may. */
  isopenbill: number
  /** Numbers of invited readers and of projects. */
  prjusers: number
  projects: number
  /** URL of the spreadsheet template for the import. */
  tpl: string
}

/** Figures and projects of a ledger. A ledger that the user may not see has neither. */
export type Ledger =
  { closed: true } | { closed: false; stats: LedgerStats; projects: LedgerProject[] }

/** An entry in the list. Income is positive, expenses are negative. */
export interface EntryRow {
  id: number
  day: string
  amount: number
  /** Name and colour of the project; empty if it was deleted. */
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
  /** Revision of the entry. The service refuses a change if somebody else has made one since this revision. */
  edits?: number
  projectid: number
  addtime: number
  amount: number
  /** Name of the person who submitted the entry. */
  nick: string
  remark?: string
  thumbs: string[]
  comments: number
}

/** An entry as sent to the service. `prjbillid` is 0 for a new one. */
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
  /** Number of visits, and the time of the last one. */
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

const fail = '网络出现了波动,请重试'
const save = (path: string, body: object) => write(path, body, { fail })

/** Lists of a ledger. Their rows belong to the pages that show them. */
export const LEDGER_LISTS = {
  entries: APIPATH.bills_list,
  readers: APIPATH.bills_users,
  comments: APIPATH.bills_comments,
  stations: APIPATH.bills_stations,
} as const

/** Ledgers in which fan stations publish their income and expenses. */
export const useBillSrv = defineModule('billSrv', () => ({}), {
  /** `isvisit` counts a visit of the reader. */
  async loadStats(args: OfStation & { isvisit?: 1 }): Promise<Ledger | undefined> {
    const reply = await call<{ stats?: Partial<LedgerStats>; projects?: LedgerProject[] }>(
      APIPATH.bills_stats,
      args,
      { fail, acceptedCode: NO_ACCESS },
    )
    if (succeeded(reply)) {
      const none = { avatar: '', name: '', isopenbill: 0, prjusers: 0, projects: 0, tpl: '' }
      const stats = withDefaults(reply.stats, none)
      return { closed: false, stats, projects: reply.projects ?? [] }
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

  /** Returns the URL of the page on which the completed spreadsheet is uploaded. */
  async editPlusLink(args: OfStation): Promise<string | undefined> {
    return (await submit<{ link: string }>(APIPATH.bills_editplus, args, { fail }))?.link
  },

  /* Projects. */

  editProjectInfo: (body: OfStation & { projectid: number } & Omit<LedgerProject, 'id'>) =>
    save(APIPATH.bills_editproject, body),

  deleteProject: (body: OfStation & { projectid: number }) =>
    save(APIPATH.bills_deleteproject, body),

  /* Readers. */

  /** Returns an invitation link that works for the given number of readers and hours. */
  async getPrjUserLink(args: OfStation & { hours: string; times: string }) {
    const invitation = { ...args, code: randStr(8) }
    return (await submit<{ link: string }>(APIPATH.bills_invite, invitation, { fail }))?.link
  },

  joinPrjUser: (body: OfStation & { s: string }) => save(APIPATH.bills_join, body),

  deletePrjUser: (body: OfStation & { id: number }) => save(APIPATH.bills_deleteuser, body),

  /* Comments. */

  /** Publishes a comment and returns its id, which some services omit. */
  doPubComment: (comment: object) =>
    submit<{ id?: number }>(APIPATH.bills_comment, comment, { fail }),

  deleteComments: (body: { id: number; billid: number }) => save(APIPATH.bills_deletecomment, body),

  /* Charts. */

  async loadPieStats(args: Days): Promise<ProjectAmount[] | undefined> {
    return (await call<{ list: ProjectAmount[] }>(APIPATH.bills_piestats, args, { fail }))?.list
  },

  async loadLineStats(args: Days): Promise<DayAmount[] | undefined> {
    return (await call<{ list: DayAmount[] }>(APIPATH.bills_linestats, args, { fail }))?.list
  },
})
