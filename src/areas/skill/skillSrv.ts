import { APIPATH } from '@/libs/config'
import { ask, call, showToast, submit, succeeded, type CallOptions } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { ALL } from './categories'
import {
  HAS_NONE,
  NO_SHOP,
  type BasicSkill,
  type BoardTask,
  type Candidate,
  type CandidateList,
  type OwnShop,
  type ServiceDetail,
  type ServiceRow,
  type ServiceShop,
  type SkillOrder,
  type TaskRecord,
} from './skillRecord'

/** What a list of services or tasks is asked for. */
export interface SkillFilter {
  query: string
  ostype: number | typeof ALL
}

export interface ServiceFilter extends SkillFilter {
  /** The budget, as typed. */
  minprice?: string
  maxprice?: string
  /** Off the list of the market, which stays as it is. */
  isSearch?: true
}

/** Tasks that the home of the market shows, and candidates that come at a time. */
const URGENT = 6
const CANDIDATES = 20

const BUSY = '目前网络拥堵,请重试.'

/** Service shops and paid tasks. */
export const useSkillSrv = defineModule(
  'skillSrv',
  () => ({
    /** The board of tasks. */
    tasks: [] as BoardTask[],
    /** The first of them on the home of the market, and how many wait for somebody in all. */
    urgent: [] as BoardTask[],
    total: 0,
    merchants: [] as ServiceShop[],
    services: [] as ServiceRow[],
    /** Services that a search found. */
    Qservices: [] as ServiceRow[],
    /** The signed-in user's own shop; null while it is not known whether there is one. */
    myService: null as OwnShop | null,
    /** All that the user has to do with, then what they pay for, and what they do for others. */
    amines: [] as SkillOrder[],
    tmines: [] as SkillOrder[],
    smines: [] as SkillOrder[],
    /** The same as `amines`, for the page of an order, so that the list below it keeps its rows. */
    ojobs: [] as SkillOrder[],
  }),
  {
    loadTasks(args: SkillFilter & PagingArgs) {
      return this.loadRows('tasks', APIPATH.skill_gettasks, args)
    },

    loadUrgent() {
      const also = ({ total = 0 }: { total?: number }) => void (this.total = total)
      return this.loadRows('urgent', APIPATH.skill_gettasks, { limit: URGENT }, { also })
    },

    loadServices(args: SkillFilter & PagingArgs) {
      return this.loadRows('merchants', APIPATH.skill_getservices, args)
    },

    async loadServicesv2(args: ServiceFilter & PagingArgs): Promise<number> {
      const key = args.isSearch ? 'Qservices' : 'services'
      return (await this.loadRows(key, APIPATH.skill_servicesv2, args)) || 0
    },

    /** Loads a shop, or the user's own: that is kept for every screen. */
    async loadServiceDetail(
      args?: { idstr: string },
      options?: CallOptions,
    ): Promise<OwnShop | undefined> {
      const reply = await ask<{ datas: ServiceShop }>(APIPATH.skill_srvdetail, args, options)
      const shop = succeeded(reply) && reply.datas ? readShop(reply.datas) : undefined
      if (args) return shop
      if (shop) return (this.myService = shop)
      if (Number(reply?.code) !== HAS_NONE) return undefined
      return (this.myService = { status: NO_SHOP })
    },

    /** Loads one service of a shop. */
    async loadServiceDetailv2(service: { idstr: string }): Promise<ServiceDetail | undefined> {
      const reply = await ask<{ datas: ServiceDetail }>(APIPATH.skill_srvdetailv2, service)
      return succeeded(reply) ? reply.datas : undefined
    },

    async loadTaskDetail(task: { idstr: string }): Promise<TaskRecord | undefined> {
      const reply = await ask<{ datas: TaskRecord }>(APIPATH.skill_taskdetail, task)
      return succeeded(reply) ? reply.datas : undefined
    },

    async loadTaskBasic(task: { id: number }): Promise<BasicSkill | undefined> {
      return loadBasic(APIPATH.skill_taskbasic, task)
    },

    async loadServiceBasic(service: { id: number }): Promise<BasicSkill | undefined> {
      return loadBasic(APIPATH.skill_srvbasic, service)
    },

    /** Loads everybody who would do a task. */
    async loadCandidate({ idstr }: { idstr: string }): Promise<CandidateList | undefined> {
      const list: Candidate[] = []
      for (;;) {
        const body = { idstr, limit: CANDIDATES, offset: list.length }
        const reply = await ask<CandidateList>(APIPATH.task_candidate, body)
        if (!succeeded(reply) || !reply.task) return undefined
        const known = new Set(list.map(({ userid }) => userid))
        const found = (reply.list ?? []).filter(({ userid }) => !known.has(userid))
        if (!found.length) return { ...reply, list }
        list.push(...found)
      }
    },

    loadAllMineTasks(args: PagingArgs = {}) {
      return this.loadRows('amines', APIPATH.mines_tasks, args)
    },

    loadOrderedJobs(args: PagingArgs = {}) {
      return this.loadRows('ojobs', APIPATH.mines_tasks, args)
    },

    loadMineTasks(args: PagingArgs = {}) {
      return this.loadRows('tmines', APIPATH.task_mines, args)
    },

    loadMineService(args: PagingArgs = {}) {
      return this.loadRows('smines', APIPATH.service_mines, args)
    },

    /** Shows what has changed about a task or a purchase, in every list that has it. */
    changeJob(id: number, fields: Partial<SkillOrder>) {
      for (const list of ['amines', 'tmines', 'smines', 'ojobs'] as const) {
        this[list] = this[list].map((job) => (job.id === id ? { ...job, ...fields } : job))
      }
    },

    /** Brings the user's shop to the top of the market. */
    async doReflush(shop: { id: number }) {
      if (await submit(APIPATH.skill_flushservice, shop, { fail: BUSY })) {
        showToast('技能服务已刷新,刷新将会提高排序.')
      }
    },

    /** Brings a task to the top of the board. */
    async doReflushTask({ id }: { id: number }) {
      if (await submit(APIPATH.skill_flushtask, { id }, { fail: BUSY })) {
        showToast('技能任务已刷新,刷新将会提高排序.')
      }
    },
  },
)

/** A new shop may have no list of services, and a service no list of pictures. */
const readShop = (shop: ServiceShop): ServiceShop => ({
  ...shop,
  thumbs: shop.thumbs ?? [],
  services: (shop.services ?? []).map((service) => ({ ...service, thumbs: service.thumbs ?? [] })),
})

async function loadBasic(path: string, body: { id: number }): Promise<BasicSkill | undefined> {
  const fail = '请求参数异常,请稍后再试.'
  return (await call<{ datas: BasicSkill }>(path, body, { fail }))?.datas
}
