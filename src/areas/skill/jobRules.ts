import { LISTED, WAITING, type SkillOrder } from './skillRecord'

/**
 * What can be done with a task or a service that was bought, and which stamp it carries: by its state, by who
 * looks at it, and by the list in which it stands.
 */

/** All that the user has to do with, what they pay for, or what they do for others. */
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
/** With a request, or as staff have decided. */
export const isRefunded = ({ refundstatus }: Refund) => refundstatus === REFUNDED

/** The user does it for somebody else. */
export const isExecutor = ({ opuserid }: SkillOrder, userid: number | undefined, list: JobList) =>
  list === 'services' || (list === 'all' && !!opuserid && opuserid === userid)

/** The stamp on the card; `time` is in seconds. */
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
  return ischeck === 1 ? undefined : `ischeck${ischeck}`
}

/** The way to the money back, or to the word about it: after a ruling nobody asks again. */
function refundActions({ amount, isconfirm, refundstatus, eventid }: SkillOrder): JobAction[] {
  if (!(amount > 0) || isconfirm || refundstatus === REFUNDED) return []
  return [eventid ? 'progress' : 'refund']
}

/** Somebody can still be hired, or gets more than the deposit. */
function hiringActions({ isoverpay, original, refundstatus, opuserid }: SkillOrder): JobAction[] {
  if (isoverpay || original || refundstatus) return []
  return [opuserid ? 'topUp' : 'choose']
}

/** What is left to do with the one who was hired. */
function hiredActions({ opuserid, isconfirm, isgrade, refundstatus }: SkillOrder): JobAction[] {
  if (!opuserid) return []
  if (refundstatus || (isconfirm && isgrade)) return ['chat']
  return ['chat', isconfirm ? 'grade' : 'confirm']
}

function ownerActions(job: SkillOrder, list: JobList): JobAction[] {
  const { status, price, amount, opuserid, refundstatus } = job
  // Among the tasks alone, a refund keeps nobody from them.
  const isFree = list === 'tasks' || !refundstatus
  if (status === WAITING) {
    return ['edit', ...(price > amount ? ['deposit' as const] : []), ...refundActions(job)]
  }
  if (status !== LISTED) return [...(isFree ? ['edit' as const] : []), ...refundActions(job)]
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

/** An open task can be brought to the top of the board, where no service that was bought stands. */
export const canRefresh = (job: SkillOrder, time: number) =>
  job.status === LISTED &&
  !job.original &&
  !job.opuserid &&
  !job.refundstatus &&
  job.amount >= job.price &&
  job.expire > time

/** Why nobody pays the deposit of a task: the board would say that it is over. */
export const depositObstacle = ({ expire }: Pick<SkillOrder, 'expire'>, time: number) =>
  expire <= time ? '该任务已过期，请先“重新编辑”，再支付定金' : undefined
