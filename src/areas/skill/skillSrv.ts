import { APIPATH } from '@/libs/config'
import { ask, call, showToast, submit, succeeded, type CallOptions } from '@/libs/core'
import { withPlainText } from '@/libs/plainText'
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

/** Filter for a list of services or tasks. */
export interface SkillFilter {
  query: string
  ostype: number | typeof ALL
}

export interface ServiceFilter extends SkillFilter {
  /** Price range as typed. */
  minprice?: string
  maxprice?: string
  /** Stores the result in `Qservices`, so that the list of the market stays unchanged. */
  isSearch?: true
}

/** Filter for the user's own jobs. The service expects both fields, but the screens always show all jobs. */
type JobFilter = Record<'query' | 'ostype', ''>

/** Number of tasks on the market's home page, and of candidates per request. */
const URGENT = 6
const CANDIDATES = 20

const BUSY = '目前网络拥堵,请重试.'

/** Service shops and paid tasks. */
export const useSkillSrv = defineModule(
  'skillSrv',
  () => ({
    /** Tasks on the board. */
    tasks: [] as BoardTask[],
    /** The tasks on the market's home page, and the total number of open tasks. */
    urgent: [] as BoardTask[],
    total: 0,
    merchants: [] as ServiceShop[],
    services: [] as ServiceRow[],
    /** Search results. */
    Qservices: [] as ServiceRow[],
    /** The signed-in user's own shop. Null until it is known whether they have one. */
    myService: null as OwnShop | null,
    /** The user's jobs: all of them, those that they pay for, and those that they do for others. */
    amines: [] as SkillOrder[],
    tmines: [] as SkillOrder[],
    smines: [] as SkillOrder[],
    /** The same jobs as `amines`, but for the page of an order. The list below that page keeps its rows. */
    ojobs: [] as SkillOrder[],
  }),
  {
    loadTasks(args: SkillFilter & PagingArgs) {
      return this.loadRows('tasks', APIPATH.skill_gettasks, args)
    },

    loadUrgent() {
      // A response may omit the total, or send 0.
      const onReply = ({ total }: { total?: number }) => void (this.total = total || this.total)
      return this.loadRows('urgent', APIPATH.skill_gettasks, { limit: URGENT }, { onReply })
    },

    /** Loads shops with their services. No screen uses it: they list single services with `loadServicesv2`. */
    loadServices(args: SkillFilter & PagingArgs) {
      return this.loadRows('merchants', APIPATH.skill_getservices, args, { shape: readShop })
    },

    async loadServicesv2(args: ServiceFilter & PagingArgs): Promise<number> {
      const key = args.isSearch ? 'Qservices' : 'services'
      return (await this.loadRows(key, APIPATH.skill_servicesv2, args)) || 0
    },

    /** Loads a shop, or the user's own one without `args`. The own shop is stored for all pages. */
    async loadServiceDetail(
      args?: { idstr: string },
      options?: CallOptions,
    ): Promise<OwnShop | undefined> {
      const reply = await ask<{ datas?: ServiceShop }>(APIPATH.skill_srvdetail, args, options)
      const shop = succeeded(reply) && reply.datas?.id ? readShop(reply.datas) : undefined
      if (args) return shop
      if (shop) return (this.myService = shop)
      if (!succeeded(reply) && reply?.code !== HAS_NONE) return undefined
      return (this.myService = { status: NO_SHOP })
    },

    /** Loads a single service of a shop. */
    async loadServiceDetailv2(service: { idstr: string }): Promise<ServiceDetail | undefined> {
      const reply = await ask<{ datas: ServiceDetail }>(APIPATH.skill_srvdetailv2, service)
      if (!succeeded(reply) || !reply.datas) return undefined
      const { service: sent, ...shop } = reply.datas
      return { ...shop, service: sent && withPlainText(sent, 'desc') }
    },

    async loadTaskDetail(task: { idstr: string }): Promise<TaskRecord | undefined> {
      const reply = await ask<{ datas: TaskRecord }>(APIPATH.skill_taskdetail, task)
      if (!succeeded(reply) || !reply.datas) return undefined
      return { ...withPlainText(reply.datas, 'desc'), thumbs: reply.datas.thumbs ?? [] }
    },

    async loadTaskBasic(task: { id: number }): Promise<BasicSkill | undefined> {
      return loadBasic(APIPATH.skill_taskbasic, task, '请求参数异常,请稍后再试.')
    },

    /** Fails without a message, because the caller can do without the record. */
    async loadServiceBasic(service: { id: number }): Promise<BasicSkill | undefined> {
      return loadBasic(APIPATH.skill_srvbasic, service, false)
    },

    /** Loads all candidates for a task. */
    async loadCandidate({ idstr }: { idstr: string }): Promise<CandidateList | undefined> {
      const list: Candidate[] = []
      for (;;) {
        const body = { idstr, limit: CANDIDATES, offset: list.length, ismore: !!list.length }
        const reply = await ask<CandidateList>(APIPATH.task_candidate, body)
        if (!succeeded(reply) || !reply.task) return undefined
        const known = new Set(list.map(({ userid }) => userid))
        const found = (reply.list ?? []).filter(({ userid }) => !known.has(userid))
        if (!found.length) return { ...reply, list }
        list.push(...found.map((row) => withPlainText(row, 'desc')))
      }
    },

    loadAllMineTasks(args: JobFilter & PagingArgs) {
      return this.loadRows('amines', APIPATH.mines_tasks, args, JOBS)
    },

    loadOrderedJobs(args: JobFilter & PagingArgs) {
      return this.loadRows('ojobs', APIPATH.mines_tasks, args, JOBS)
    },

    loadMineTasks(args: JobFilter & PagingArgs) {
      return this.loadRows('tmines', APIPATH.task_mines, args, JOBS)
    },

    loadMineService(args: JobFilter & PagingArgs) {
      return this.loadRows('smines', APIPATH.service_mines, args, JOBS)
    },

    /** Updates a job in every list that contains it. */
    changeJob(id: number, fields: Partial<SkillOrder>) {
      for (const list of ['amines', 'tmines', 'smines', 'ojobs'] as const) {
        this[list] = this[list].map((job) => (job.id === id ? { ...job, ...fields } : job))
      }
    },

    /** Moves the user's shop to the top of the market. */
    async doReflush(shop: { id: number }) {
      if (await submit(APIPATH.skill_flushservice, shop, { fail: BUSY })) {
        showToast('技能服务已刷新,刷新将会提高排序.')
      }
    },

    /** Moves a task to the top of the board. */
    async doReflushTask({ id }: { id: number }) {
      if (await submit(APIPATH.skill_flushtask, { id }, { fail: BUSY })) {
        showToast('技能任务已刷新,刷新将会提高排序.')
      }
    },
  },
)

/** Reads the categories of a shop. Some services send an object or a text such as `1,3` instead of a list. */
function categoriesIn(sent: unknown): number[] {
  const ids = sent && typeof sent === 'object' ? Object.values(sent) : sent
  return (String(ids).match(/\d+/g) ?? []).map(Number)
}

/** New shops may lack the lists of services and categories, and services the list of pictures. */
const readShop = (shop: ServiceShop): ServiceShop => ({
  ...shop,
  thumbs: shop.thumbs ?? [],
  ostypes: categoriesIn(shop.ostypes),
  services: (shop.services ?? []).map((service) => ({ ...service, thumbs: service.thumbs ?? [] })),
})

const JOBS = {
  /** For a purchased service, `desc` is the buyer's message, which is sent as plain text. */
  shape: (job: SkillOrder) =>
    job.original ? withPlainText(job, 'sdesc') : withPlainText(job, 'desc', 'sdesc'),
}

async function loadBasic(
  path: string,
  body: { id: number },
  fail: string | false,
): Promise<BasicSkill | undefined> {
  return (await call<{ datas: BasicSkill }>(path, body, { fail, handlesFailure: true }))?.datas
}
