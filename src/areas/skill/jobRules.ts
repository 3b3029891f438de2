import { LISTED, TAKEN_DOWN, WAITING, type SkillOrder } from './skillRecord'

/**
 * Actions and stamps of tasks and purchased services. They depend on the state of the job, on the user's role, and on
 * the list that shows it.
 */

/** `all` contains every job of the user, `tasks` what they pay for, and `services` what they do for others. */
export type JobList = 'all' | 'tasks' | 'services'

export type JobAction =
  | 'edit'
  | 'deposit'
  | 'takeDown'
  | 'refund'
  | 'progress'
  | 'choose'
  | 'topUp'
  | 'chat'
  | 'confirm'
  | 'grade'
  | 'report'

type Refund = Pick<SkillOrder, 'eventid' | 'refundstatus'>

const REFUNDED = 3
const isRefunding = ({ eventid, refundstatus }: Refund) =>
  eventid > 0 && (refundstatus === 1 || refundstatus === 2)
/** Staff can refund a job without a request of the owner, so `eventid` doesn't matter here. */
export const isRefunded = ({ refundstatus }: Refund) => refundstatus === REFUNDED

/** Returns whether the user does this job for somebody else. */
export const isExecutor = ({ opuserid }: SkillOrder, userid: number | undefined, list: JobList) =>
  list === 'services' || (list === 'all' && !!opuserid && opuserid === userid)

/** Review states with a stamp. */
const REVIEWS: readonly number[] = [0, 2, 3]

/** Returns the stamp on the card. `time` is in seconds. */
export function jobStamp(job: SkillOrder, list: JobList, time: number): string | undefined {
  const { status, isconfirm, opuserid, expire, ischeck } = job
  const isListed = status === LISTED
  const tellsRefund = list === 'all' || isListed
  if (list === 'services') return undefined
  if (isListed && isconfirm) return 'success'
  if (isRefunding(job) && tellsRefund) return 'refund1'
  if (isRefunded(job) && tellsRefund) return 'refund2'
  if (!opuserid && time > expire) return 'past'
  if (list === 'all') return status === WAITING && !ischeck ? 'ischeck0' : undefined
  return REVIEWS.includes(ischeck) ? `ischeck${ischeck}` : undefined
}

/**
 * Returns the button to request a refund, or to follow an existing request. As long as a decision is final, its ticket
 * stays linked, and no second request is possible.
 */
function refundActions({ amount, isconfirm, refundstatus, eventid }: SkillOrder): JobAction[] {
  if (!(amount > 0) || isconfirm || refundstatus === REFUNDED) return []
  return [eventid ? 'progress' : 'refund']
}

/** Returns the button to hire somebody, or to pay the executor more than the deposit. */
function hiringActions({ isoverpay, original, refundstatus, opuserid }: SkillOrder): JobAction[] {
  if (isoverpay || original || refundstatus) return []
  return [opuserid ? 'topUp' : 'choose']
}

/** Returns the owner's remaining actions after hiring an executor. */
function hiredActions({ opuserid, isconfirm, isgrade, refundstatus }: SkillOrder): JobAction[] {
  if (!opuserid) return []
  if (refundstatus || (isconfirm && isgrade)) return ['chat']
  return ['chat', isconfirm ? 'grade' : 'confirm']
}

function ownerActions(job: SkillOrder, list: JobList): JobAction[] {
  const { status, price, amount, opuserid, refundstatus } = job
  // In the list `tasks`, the owner can edit a task despite a refund.
  const isFree = list === 'tasks' || !refundstatus
  if (status === WAITING) {
    return ['edit', ...(price > amount ? ['deposit' as const] : []), ...refundActions(job)]
  }
  if (status === TAKEN_DOWN) return [...(isFree ? ['edit' as const] : []), ...refundActions(job)]
  if (status !== LISTED) return []
  const own: JobAction[] = !opuserid && isFree ? ['edit', 'takeDown'] : []
  return [...own, ...refundActions(job), ...hiringActions(job), ...hiredActions(job)]
}

function executorActions(job: SkillOrder): JobAction[] {
  const { status, isfinish, refundstatus } = job
  if (status === LISTED && !isfinish && !refundstatus) return ['chat', 'report']
  return isRefunding(job) ? ['chat', 'progress'] : ['chat']
}

export const jobActions = (job: SkillOrder, list: JobList, userid?: number): JobAction[] =>
  isExecutor(job, userid, list) ? executorActions(job) : ownerActions(job, list)

/**
 * Returns whether the job can be moved to the top of the task board. Only open tasks are listed there, not purchased
 * services.
 */
export const canRefresh = (job: SkillOrder, time: number) =>
  job.status === LISTED &&
  !job.original &&
  !job.opuserid &&
  !job.refundstatus &&
  job.amount >= job.price &&
  job.expire > time

/** Returns why the deposit of a task can't be paid. An expired task would not be offered on the board. */
export const depositObstacle = ({ expire }: Pick<SkillOrder, 'expire'>, time: number) =>
  expire <= time ? '该任务已过期，请先“重新编辑”，再支付定金' : undefined
