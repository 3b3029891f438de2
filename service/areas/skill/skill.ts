import { DISPUTED, isOpen } from '@/areas/help/ticketRecord'
import { isStillPaid, KIND, REFUNDED } from '@/areas/order/orderRecord'
import {
  DONE,
  LISTED,
  OPEN,
  OVER,
  TAKEN,
  WAITING,
  type ServiceItem,
  type ServiceShop,
  type SkillOrder,
  type TaskRecord,
} from '@/areas/skill/skillRecord'
import { DAY } from '@/libs/core/dates'
import { addMoney } from '@/libs/core/money'
import { refuse } from '../../core/area'
import { seconds } from '../../core/clock'
import { config } from '../../core/config'
import { records } from '../../core/db'
import { addToPriceDesk } from '../../core/prices'
import { toHtml } from '../../core/webPage'
import { findTicket } from '../help/tickets'
import { ordersOfKind, type Order } from '../order/orders'
import type { Job } from './job'
import { sampleJobs } from './sampleJobs'
import { sampleShops } from './sampleShops'

/** Service shops and jobs. Their states are derived from the records. */

export interface Shop extends Omit<ServiceShop, 'minprice' | 'ostypes' | 'grade' | 'sharetext'> {
  /** Time of the last refresh, which moves the shop to the top of the market. */
  top: number
}

interface Offered {
  shop: Shop
  service: ServiceItem
}

export const skill = records(() => {
  const shops = sampleShops()
  /** Deleted services. Their buyers can still chat about them. */
  const removed: Offered[] = []
  return { shops, removed, jobs: sampleJobs(shops) }
})

addToPriceDesk(
  () => skill.shops.flatMap(({ services }) => services),
  ({ title }) => title,
)

/** Page with all jobs of a user. */
export const CONSOLE = '/pages/skill/order'

/* Shops. */

export const findShop = (id: number) => skill.shops.find((shop) => shop.id === id)
export const shopOfUser = (userid: number) => skill.shops.find((shop) => shop.userid === userid)

/** Until staff have approved a shop, only its owner sees it. */
export const isShopSeenBy = ({ status, userid }: Shop, viewer?: number) =>
  status !== WAITING || userid === viewer

export const offeredBy = ({ services }: Shop): ServiceItem[] =>
  services.filter(({ status }) => status === 1)

/** All services on offer with their shops, last refreshed first. */
export const onOffer = () =>
  skill.shops
    .filter(({ status }) => status === LISTED)
    .sort((one, other) => other.top - one.top)
    .flatMap((shop) => offeredBy(shop).map((service) => ({ shop, service })))

/** Finds a service, even if it is not on offer or has been deleted. */
export const findService = (isWanted: (service: ServiceItem) => boolean): Offered | undefined =>
  skill.shops
    .flatMap((shop) => shop.services.map((service) => ({ shop, service })))
    .concat(skill.removed)
    .find(({ service }) => isWanted(service))

/** Average rating, or 0 without ratings. */
function gradeOf(jobs: Job[]): number {
  const grades = jobs.map(({ grade }) => grade).filter(Boolean)
  const sum = grades.reduce((total, grade) => total + grade, 0)
  return grades.length && Math.round((sum / grades.length) * 10) / 10
}

/** Jobs that a user executes or has executed. */
export const doneBy = (userid: number) => skill.jobs.filter(({ opuserid }) => opuserid === userid)

export const shopGrade = ({ userid }: Shop) => gradeOf(doneBy(userid))
export const serviceGrade = ({ id }: ServiceItem) =>
  gradeOf(skill.jobs.filter(({ serviceid }) => serviceid === id))

/** A service without a picture shows the picture of its shop. */
export const coverOf = ({ ads, thumbs }: ServiceItem, shop: Shop) => ads || thumbs[0] || shop.ads

/* Jobs. */

export const findJob = (id: number) => skill.jobs.find((job) => job.id === id)
export const jobOf = (id: number) => findJob(id) ?? refuse('该任务不存在')

const isOnBoard = (job: Job) =>
  !job.original && job.status === LISTED && !refundOf(job).refundstatus

/** Only the users involved see purchased services, and tasks that are unpaid, withdrawn, taken down or refunded. */
export const isJobSeenBy = (job: Job, viewer?: number): boolean =>
  isOnBoard(job) || (!!viewer && [job.userid, job.opuserid, ...job.candidates].includes(viewer))

export const paymentsFor = ({ id }: Job): Order[] =>
  [KIND.SERVICE, KIND.TASK].flatMap(ordersOfKind).filter(({ refid }) => refid === id)

/** Payments for a job, without refunded ones. */
export const countedPayments = (job: Job) => paymentsFor(job).filter(isStillPaid)

/** The amount that the executor gets. Discount cards don't reduce it. */
export const amountOf = (job: Job) =>
  addMoney(...countedPayments(job).flatMap(({ items }) => items.map(({ amount }) => amount)))

export const disputeAbout = ({ id }: Job) =>
  findTicket(({ reftype, refid }) => reftype === DISPUTED.JOB && refid === id)

/**
 * Whether customer service has refused a refund. The owner can request one again if the executor has reported the work
 * since, or hasn't reported it in time.
 */
const isRuled = ({ reported }: Job, ruled = 0) =>
  ruled > (reported || seconds() - config.market.expdays * DAY)

/**
 * State of the owner's refund. A withdrawn or refused request no longer counts, but the ticket of a final ruling stays
 * linked. A refunded task that is posted again starts from its unpaid deposit.
 */
export function refundOf(job: Job): Pick<SkillOrder, 'eventid' | 'refundstatus'> {
  const dispute = disputeAbout(job)
  const eventid = dispute?.id ?? 0
  if (dispute && isOpen(dispute)) return { eventid, refundstatus: dispute.isreject ? 2 : 1 }
  const wasPaid = paymentsFor(job).some(({ status }) => status === REFUNDED)
  const isBack = wasPaid && !countedPayments(job).length && job.status !== WAITING
  return isBack
    ? { eventid, refundstatus: 3 }
    : { eventid: isRuled(job, dispute?.ruled) ? eventid : 0, refundstatus: 0 }
}

/** The details of a job, without those that depend on the viewer. */
export const toTask = (job: Job): Omit<TaskRecord, 'isaccept' | 'sharelink' | 'sharetext'> => ({
  id: job.id,
  idstr: job.idstr,
  userid: job.userid,
  opuserid: job.opuserid,
  title: job.title,
  // The buyer's message for a purchased service is sent as plain text.
  desc: job.original ? job.desc : toHtml(job.desc),
  ads: job.ads,
  thumbs: job.thumbs,
  ostype: job.ostype,
  reftype: 1,
  price: job.price,
  amount: amountOf(job),
  expire: job.expire,
  stime: job.stime,
  status: job.status,
  ischeck: job.ischeck,
  isfinish: job.reported ? 1 : 0,
  isconfirm: job.isconfirm,
  isgrade: job.grade ? 1 : 0,
  isoverpay: job.isoverpay,
  ...refundOf(job),
})

/** State of a task on the board. */
export function boardState({ isconfirm, opuserid, expire }: Job): number {
  if (isconfirm) return DONE
  if (opuserid) return TAKEN
  return expire <= seconds() ? OVER : OPEN
}

const isOver = (job: Job) => Number(boardState(job) !== OPEN)

/** Tasks on the board, open ones first. */
export const onBoard = () =>
  skill.jobs
    .filter(isOnBoard)
    .sort((one, other) => isOver(one) - isOver(other) || other.top - one.top)
