import { IN_REVIEW } from '@/areas/order/orderRecord'
import { APIPATH } from '@/libs/config'
import { ask, call, dateStr, succeeded, write } from '@/libs/core'
import { withDefaults } from '@/libs/withDefaults'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { LevelEntry } from '@/state/userRecord'
import type {
  LaunchedProject,
  PayingProject,
  ProjectWithdrawal,
  PublicStation,
  RefundRow,
  Sales,
  StationMoney,
  StationProject,
  StationScore,
  WaitingWithdrawal,
  WithdrawalQueue,
  WithdrawalReview,
} from './consoleRecord'
import { withCode } from './openingCode'
import {
  PRIVATE,
  readProject,
  rows,
  type Battle,
  type JoinCertificate,
  type JoinRow,
  type Project,
  type ProjectCard,
  type Ranking,
  type TaskRank,
} from './projectRecord'

const fail = '网络出现了波动,请重试'
const SHAKEN = '网络发生抖动,请稍后再试.'

/** Stands for a missing score: 0 is the lowest grade. */
const NO_SCORE: StationScore = {
  score: 0,
  oscore: 0,
  tscore: 0,
  uscore: 0,
  olevel: '',
  tlevel: '',
  ulevel: '',
  stime: 0,
  attchs: {},
}

interface ProjectFilter extends PagingArgs {
  query?: string
  /** Only projects of this launcher. */
  userid?: number
  isSearch?: unknown
}

interface ProjectWanted {
  id: number
  /** The code of a private project. */
  cryptcode?: string
  /** 1 for a launch form: includes data that only the project's own station may see. */
  edit?: 1
}

type PageOf<Filter> = Filter & PagingArgs

/**
 * Funding projects. The state contains lists. Actions for a single record return it, and the page keeps it:
 * `useRecord((id) => idolsSrv.loadStatus({ id }))`.
 */
export const useIdolsSrv = defineModule(
  'idolsSrv',
  () => ({
    list: [] as ProjectCard[],
    /** Projects of one station, and search results. */
    stationList: [] as ProjectCard[],
    Qlist: [] as ProjectCard[],
    /** The project that its page passes to the checkout. */
    detail: null as Project | null,
    /** Id of the user who can give out the code of the last requested private project. */
    codeHolder: 0,
    taskranks: [] as TaskRank[],
    joins: [] as JoinRow[],
    pkList: [] as Battle[],

    /* Lists of the user's own station. */
    orders: [] as RefundRow[],
    deposits: [] as ProjectWithdrawal[],
    waitlist: [] as WaitingWithdrawal[],
    mines: [] as StationProject[],
    /** The latest three projects, regardless of the filter for `mines`. */
    mines3: [] as StationProject[],
    projects: [] as PayingProject[],
    stationLevelLog: [] as LevelEntry[],
  }),
  {
    loadList(args: ProjectFilter) {
      const key = args.userid ? 'stationList' : args.isSearch ? 'Qlist' : 'list'
      return this.loadRows(key, APIPATH.idols_list, { query: '', ...args })
    },

    /** Loads a project. Returns `PRIVATE` if it needs a code, and false if the request failed. */
    async loadDetail(args: ProjectWanted): Promise<Project | typeof PRIVATE | false> {
      const reply = await call<{ datas?: Project; userid?: number }>(
        APIPATH.idols_detail,
        withCode(args),
        { acceptedCode: PRIVATE, fail },
      )
      if (!reply) return false
      if (succeeded(reply)) return !!reply.datas && readProject(reply.datas)
      this.codeHolder = reply.userid || 0
      return PRIVATE
    },

    /** Loads the ranking of a project's supporters. `iscoopen` is 1 for a day on the splash screen. */
    async loadRanks(args: { id: number; iscoopen: 0 | 1 }): Promise<Ranking | undefined> {
      const path = APIPATH.idols_ranks
      const reply = await ask<Omit<Ranking, 'stime'> & { stime: number }>(path, withCode(args))
      if (!succeeded(reply)) return undefined
      const { stime, juser, mine } = reply
      const list = rows(reply.list)
      // Some services count `rank` from 0, so the place in the list is more reliable.
      const place = list.findIndex(({ userid }) => userid === mine?.userid)
      return {
        list,
        juser,
        stime: dateStr(stime, 'h:i:s'),
        // For users who don't support the project, the service sends a row with the id 0.
        mine: mine?.userid ? { ...mine, rank: place < 0 ? mine.rank : place + 1 } : undefined,
      }
    },

    /** Loads the users with the most coins from tasks. */
    loadTaskRank(args: { id: number }) {
      const options = { fail: SHAKEN, onePage: true }
      return this.loadRows('taskranks', APIPATH.idols_taskRank, withCode(args), options)
    },

    loadJoins(args: PageOf<{ id: number }>) {
      return this.loadRows('joins', APIPATH.idols_joins, withCode(args))
    },

    loadPkList(args: PagingArgs = {}) {
      return this.loadRows(
        'pkList',
        APIPATH.idols_pklist,
        { limit: 10, ...args },
        {
          offsetField: 'start',
          shape: (battle) => ({ ...battle, items: battle.items ?? [] }),
        },
      )
    },

    /** Loads a certificate. `s` contains the ids of the project and the supporter, separated by ";". */
    async loadJoinCertify(args: { s: string }): Promise<JoinCertificate | undefined> {
      const path = APIPATH.idols_joincertify
      const reply = await call<{ order: JoinCertificate }>(path, args, { scramble: false, fail })
      const order = reply?.order
      return order && { ...order, user: { ...order.user } }
    },

    /** Claims a refund under the guarantee. */
    doSecurityHCenter(args: { id: number; issegs: number; data: string; attchs: string[] }) {
      return write(APIPATH.security_hcenter, args, { fail })
    },

    /* A single project, for the station that launched it. */

    async loadStatus(args: { id: number }): Promise<LaunchedProject | undefined> {
      const path = APIPATH.idols_status
      const reply = await call<{ datas?: LaunchedProject }>(path, args, { fail: SHAKEN })
      if (!reply?.datas) return undefined
      return {
        ...withDefaults(reply.datas, { value: 0, donation: 0, deposit: 0, joinstat: 0 }),
        goods: rows(reply.datas.goods).map((goods) => withDefaults(goods, { bprice: 0 })),
      }
    },

    async loadSaleStats(args: { actid: number }): Promise<Sales | undefined> {
      const reply = await ask<{ sales: Sales }>(APIPATH.idols_salestats, args)
      return succeeded(reply) ? reply.sales : undefined
    },

    loadOrders(args: PageOf<{ id: number; query?: string }>) {
      // The rows load again when the user returns with the SMS code, so they keep their selection. If a refund request
      // has ended meanwhile, its order is deselected: the user wanted to answer the request, not to refund an active
      // order.
      const keep = (rows: RefundRow[], present: RefundRow[]) => {
        const known = new Map(present.map((order) => [order.id, order]))
        return rows.map((order) => {
          const before = known.get(order.id)
          const hasEnded = before?.status === IN_REVIEW && order.status !== IN_REVIEW
          return { ...order, ischecked: hasEnded ? 0 : before?.ischecked }
        })
      }
      return this.loadRows('orders', APIPATH.idols_orders, args, { keep })
    },

    /** Selects or deselects an order. */
    orderCheck({ id }: { id: number }) {
      this.orders = this.orders.map((row) =>
        row.id === id ? { ...row, ischecked: row.ischecked ? 0 : 1 } : row,
      )
    },

    async loadDqueue(args: { id: number }): Promise<WithdrawalQueue | undefined> {
      const path = APIPATH.idols_dqueque
      return (await call<{ dqueue: WithdrawalQueue }>(path, args, { fail, handlesFailure: true }))
        ?.dqueue
    },

    loadDeposits(args: PageOf<{ id: number }>) {
      return this.loadRows('deposits', APIPATH.idols_dopoists, args, { onePage: true })
    },

    async depositDetail(args: { id: number }): Promise<WithdrawalReview | undefined> {
      const path = APIPATH.idols_depositinfo
      const reply = await ask<{ datas: WithdrawalReview }>(path, args)
      return succeeded(reply) ? reply.datas : undefined
    },

    /** A supervisor approves (1) or refuses (2) a withdrawal. */
    checkDeposit(args: { id: number; status: 1 | 2; remark: string }) {
      return write(APIPATH.idols_depositcheck, args, { fail })
    },

    /* The user's station and its projects. */

    waitCheck(args: { sid: number }) {
      return this.loadRows('waitlist', APIPATH.deposit_waitcheck, args, {
        from: 'items',
        onePage: true,
        fail,
      })
    },

    async loadMines(args: PageOf<{ sid: number; status?: number; query?: string }>) {
      const count = await this.loadRows('mines', APIPATH.idols_mine, args)
      const isWhole = !args.ismore && !args.status && !args.query
      if (count !== false && isWhole) this.mines3 = this.mines.slice(0, 3)
      return count
    },

    async loadStats(args: { sid: number }): Promise<StationMoney | undefined> {
      const path = APIPATH.idols_minestats
      const datas = (await call<{ datas?: StationMoney }>(path, args, { fail }))?.datas
      return datas && { ...datas, payStats: withDefaults(datas.payStats, { keys: [], vals: [] }) }
    },

    loadProjects(args: PageOf<{ sid: number }>) {
      return this.loadRows('projects', APIPATH.idols_projects, args)
    },

    async loadStation(args: { userid: number }): Promise<PublicStation | undefined> {
      const path = APIPATH.idols_station
      return (await call<{ station: PublicStation }>(path, args, { fail }))?.station
    },

    async loadStationLevel(args: { sid: number }): Promise<StationScore | undefined> {
      const path = APIPATH.idols_levelstats
      const reply = await call<{ stats?: Partial<StationScore> }>(path, args, { fail })
      return reply && withDefaults(reply.stats, NO_SCORE)
    },

    loadLevellogs(args: PageOf<{ sid: number }>) {
      const paged = { limit: 5, ...args }
      return this.loadRows('stationLevelLog', APIPATH.idols_levellogs, paged, {
        offsetField: 'start',
        fail,
      })
    },
  },
)
