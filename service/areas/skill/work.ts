/*
 * Takes a job from application to payout. Shop owners apply to a listed task, the task's owner
 * hires one of them through opuserid, the executor reports the work as done, and the owner
 * confirms and may then rate it. State lives on the shared job records: opuserid, reported,
 * isconfirm and grade each mark a step, and the later requests check the earlier marks.
 * Confirmation by hand and the clock tick both end in the same settling step, which pays the
 * executor's wallet.
 */
import type { Candidate } from '@/areas/skill/skillRecord'
import { LISTED } from '@/areas/skill/skillRecord'
import { DAY } from '@/libs/core/dates'
import { area, number, page, refuse, refuseAccess, text, type Call } from '../../core/area'
import { onClockTick, seconds } from '../../core/clock'
import { config } from '../../core/config'
import { toHtml } from '../../core/webPage'
import { sendNotice } from '../user/notices'
import { creditMoney } from '../user/wallet'
import type { Job } from './job'
import {
  amountOf,
  CONSOLE,
  doneBy,
  findShop,
  jobOf,
  offeredBy,
  refundOf,
  shopGrade,
  shopOfUser,
  skill,
  type Shop,
} from './skill'
import { ownJob } from './tasks'

/** Requests for the course of a job: application, hiring, report, confirmation and rating. */

/** Returns a task that is listed and has no executor yet. */
function openTask(id: unknown): Job {
  const job = jobOf(number(id))
  // The refund check matters here because ownJob lets a refunded job through while it has no
  // executor. Without it, such a task could still be applied for and hired on.
  if (job.original || job.status !== LISTED || refundOf(job).refundstatus) refuse('该任务未上架')
  return job.opuserid ? refuse('该任务已被指派') : job
}

/** A candidate who has closed their shop can't be hired. */
const canBeHired = (shop?: Shop): shop is Shop => shop?.status === LISTED

/**
 * Gives one row or none, so flatMap in the candidate list drops users without an open shop. The
 * hired executor stays listed even after closing the shop, because the owner still needs to see
 * who was chosen.
 */
function toCandidate(userid: number, { opuserid }: Job): Candidate[] {
  const shop = shopOfUser(userid)
  if (!shop || (opuserid !== userid && !canBeHired(shop))) return []
  const { idstr, title, desc } = shop
  const services = offeredBy(shop).map((service) => service.title)
  const grade = shopGrade(shop)
  return [
    {
      userid,
      idstr,
      title,
      desc: toHtml(desc || services.join('、')),
      grade,
      sales: doneBy(userid).length,
    },
  ]
}

/** Completes a job and pays the executor. Happens on the owner's confirmation, or automatically after some days. */
function settle(job: Job) {
  // Setting isconfirm is what prevents a second payout, since both callers test it first. An
  // earlier report time is kept; if the owner confirms without a report, the present time fills
  // in.
  Object.assign(job, { isconfirm: 1, isoverpay: 1, reported: job.reported || seconds() })
  const amount = amountOf(job)
  const kind = job.original ? '技能服务' : '技能任务'
  // A job with nothing paid is still confirmed, but no wallet entry is made.
  if (amount > 0) creditMoney(job.opuserid, amount, `${kind}「${job.title}」`)
  sendNotice(
    job.opuserid,
    '服务已确认',
    `「${job.title}」的款项已转入您的钱包`,
    '/pages/mine/wallet',
  )
}

/**
 * The wait starts at the executor's report, so an unreported job never falls due. If expdays were
 * 7, a job reported on day 1 would be due from the same time on day 8.
 */
const isDue = ({ reported, isconfirm }: Job) =>
  reported && !isconfirm && reported + config.market.expdays * DAY <= seconds()

// A job with a refund status is passed over and stays unconfirmed, so the money isn't paid out
// while it is being returned.
onClockTick(() => {
  for (const job of skill.jobs) if (isDue(job) && !refundOf(job).refundstatus) settle(job)
})

/** Returns the user's own job if it has an executor. */
function jobDoneFor({ me, body }: Call): Job {
  // ownJob already refuses other users' jobs, and jobs with an executor that have a refund status.
  const job = ownJob(me.id, body.taskid)
  return job.opuserid ? job : refuse('请先选择执行人')
}

area({
  '/skill/task/accept': ({ me, body }) => {
    const job = openTask(body.taskid)
    const shop = shopOfUser(me.id)
    if (job.userid === me.id) refuse('不能接受自己的任务')
    if (job.expire <= seconds()) refuse('该任务已过期')
    if (shop?.status !== LISTED) refuse('您的技能服务未上架,不能接受任务哟')
    if (!offeredBy(shop).some(({ ostype }) => ostype === job.ostype)) {
      refuse('你还未发布该类型的服务，无法接受该任务！')
    }
    // A repeated application ends quietly, which keeps candidates free of duplicates and spares
    // the owner a second notice.
    if (job.candidates.includes(me.id)) return
    job.candidates.push(me.id)
    const link = `/pages/skill/candidate?idstr=${encodeURIComponent(job.idstr)}`
    sendNotice(job.userid, '有人接受了您的任务', `${shop.title}想完成「${job.title}」`, link)
  },

  '/skill/task/candidate': ({ me, body }) => {
    const job = skill.jobs.find(({ idstr, original }) => !original && idstr === text(body.idstr))
    if (job?.userid !== me.id) return refuseAccess()
    const { id, opuserid, idstr, candidates } = job
    const list = page(
      candidates.flatMap((userid) => toCandidate(userid, job)),
      body,
    )
    return { list, task: { id, opuserid, amount: amountOf(job) }, idstr }
  },

  '/skill/task/doconfirm': ({ me, body }) => {
    // Called for its checks alone: openTask doesn't look at who owns the task, so this line keeps
    // other users from hiring.
    ownJob(me.id, body.taskid)
    const job = openTask(body.taskid)
    const shop = findShop(number(body.merchantid))
    if (!shop || !job.candidates.includes(shop.userid)) return refuse('TA还没有接受您的任务')
    if (!canBeHired(shop)) refuse('TA的技能服务已下架')
    job.opuserid = shop.userid
    sendNotice(shop.userid, '您已被聘用', `请尽快开始「${job.title}」`, CONSOLE)
  },

  '/skill/task/overpay': (call) => {
    jobDoneFor(call).isoverpay = 1
  },

  '/skill/service/notify': ({ me, body }) => {
    const job = jobOf(number(body.taskid))
    if (job.opuserid !== me.id) refuseAccess()
    if (refundOf(job).refundstatus) refuse('该订单正在退款或已退款')
    if (job.reported) refuse('您已确认过该服务')
    // Starts the countdown to automatic confirmation, and can be set just once because of the
    // check above.
    job.reported = seconds()
    sendNotice(job.userid, '服务已完成', `「${job.title}」已完成，请验收并确认`, CONSOLE)
  },

  '/skill/task/dotrade': (call) => {
    const job = jobDoneFor(call)
    if (job.isconfirm) refuse('您已确认过该服务')
    settle(job)
  },

  '/skill/task/grade': (call) => {
    const job = jobDoneFor(call)
    // A grade is a whole number from 1 to 5, so a stored grade is never 0 and its mere presence
    // shows that the job was rated.
    const grade = number(call.body.grade)
    if (!job.isconfirm) refuse('请先确认服务')
    if (job.grade) refuse('您已评价过该服务')
    if (!Number.isInteger(grade) || grade < 1 || grade > 5) refuse('请选择评分')
    job.grade = grade
  },
})
