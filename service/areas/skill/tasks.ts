import { KIND } from '@/areas/order/orderRecord'
import { depositObstacle } from '@/areas/skill/jobRules'
import { LISTED, TAKEN_DOWN, WAITING } from '@/areas/skill/skillRecord'
import { addMoney, priceText, toCents } from '@/libs/core/money'
import { USAGE } from '@/state/squareRecord'
import { area, number, refuse, refuseAccess, text, timeOf } from '../../core/area'
import { onClockTick, seconds } from '../../core/clock'
import { nextId, publicProfile } from '../../core/db'
import { byId, onCorrectedForm } from '../../core/once'
import { addDesk } from '../../core/operator'
import { notifyUsers, NOTICES } from '../order/news'
import { buildOrder, onOrders, paidSum, notify, type Order } from '../order/orders'
import { sendNotice } from '../user/notices'
import { newJob, type Job } from './job'
import { categoryOf, describe, priceOf } from './shops'
import { amountOf, CONSOLE, findJob, jobOf, refundOf, skill } from './skill'

/**
 * Requests for posting tasks and paying for them. The deposit lists a task, and the owner can pay more once an executor
 * is hired.
 */

/**
 * Returns the user's own job. During and after a refund it can't be changed, unless it has no executor: then the task
 * can be posted again.
 */
export function ownJob(userid: number, id: unknown): Job {
  const job = jobOf(number(id))
  if (job.userid !== userid) refuseAccess()
  const isOver = job.opuserid && refundOf(job).refundstatus
  return isOver ? refuse('该订单正在退款或已退款') : job
}

/** Returns the user's own task if it has no executor yet. */
function openTask(userid: number, id: unknown): Job {
  const job = ownJob(userid, id)
  return job.original || job.opuserid ? refuse('该任务已有执行人') : job
}

const missingIn = (job: Job) => addMoney(job.price, -amountOf(job))

/**
 * Lists a task if its deposit covers the price. Otherwise it waits for the missing amount. A task that staff took down
 * waits for their review.
 */
function list(job: Job) {
  if (missingIn(job) > 0) Object.assign(job, { status: WAITING, ischeck: 0 })
  else if (job.blocked) Object.assign(job, { status: TAKEN_DOWN, ischeck: 0 })
  else Object.assign(job, { status: LISTED, ischeck: 1 })
}

const awaitsStaff = ({ status, ischeck }: Job) => status === TAKEN_DOWN && !ischeck

onOrders(KIND.TASK, {
  requirePayable: ({ userid, refid, items }) =>
    void sumFor(ownJob(userid, refid), items[0]!.amount),
  paid(order: Order) {
    const job = jobOf(order.refid)
    if (job.opuserid) {
      job.isoverpay = 1
      notify(order, 'raised', priceText(paidSum([order])))
    } else if (job.status === WAITING) list(job)
  },
})

/** When a task expires with a paid deposit, its owner has to post it again or ask for a refund. */
onClockTick(() => {
  for (const job of skill.jobs) {
    const { userid, title, opuserid, original, expire } = job
    if (original || opuserid || expire > seconds() || job.notifiedFor === expire) continue
    job.notifiedFor = expire
    const deposit = amountOf(job)
    if (!deposit) continue
    const about = { order: `「${title}」`, page: CONSOLE, more: priceText(deposit) }
    notifyUsers(NOTICES.expired.buyer, [userid], about)
  }
})

/**
 * Returns the amount to pay: exactly the missing deposit, or an extra amount that owner and executor have agreed on.
 */
function sumFor(job: Job, value: unknown): number {
  const sum = toCents(number(value)) / 100
  if (job.status === WAITING) {
    const obstacle = depositObstacle(job, seconds())
    if (obstacle) refuse(obstacle)
    const missing = missingIn(job)
    return missing > 0 && sum === missing ? sum : refuse('金额有变动，请刷新后重新付款')
  }
  if (!job.opuserid) refuse('定金已付，请先选择执行人')
  if (job.isconfirm) refuse('该任务已完成')
  return priceOf(sum)
}

/** The terms that candidates have agreed to. */
type Terms = Pick<Job, 'title' | 'desc' | 'ostype' | 'price'>

/** Removes all candidates if the work changes or the price drops. They have to apply again. */
function askCandidatesAnew(job: Job, task: Terms) {
  const isOther = (['title', 'desc', 'ostype'] as const).some((name) => task[name] !== job[name])
  if (!isOther && task.price >= job.price) return
  const link = `/pages/skill/detail_task?idstr=${encodeURIComponent(job.idstr)}`
  for (const userid of job.candidates) {
    sendNotice(userid, '任务有变动', `「${job.title}」已修改，如仍想完成请重新接受`, link)
  }
  job.candidates = []
}

onCorrectedForm({ '/skill/doTask': byId })

area({
  '/skill/doTask': ({ me, body }) => {
    if (!me.phone) refuse('请先绑定手机号')
    const task = {
      ...describe(body),
      ostype: categoryOf(body.ostype),
      price: priceOf(body.price),
      expire: timeOf(body.expire),
    }
    if (!task.ads) refuse('请上传封面图')
    if (!task.title) refuse('请填写标题名称')
    if (!task.desc) refuse('请填描述信息')
    if (task.expire <= seconds()) refuse('结束时间应晚于当前时间')

    const known = number(body.id) ? openTask(me.id, body.id) : undefined
    // The executor gets everything that was paid, so the price can't be lower.
    const paid = known ? amountOf(known) : 0
    if (task.price < paid) refuse(`已付定金${priceText(paid)}，预付金额不能更低`)
    const job = known ?? newJob({ ...task, userid: me.id })
    if (known) askCandidatesAnew(known, task)
    else skill.jobs.unshift(job)
    Object.assign(job, task)
    list(job)
    return { id: job.id }
  },

  '/skill/task/status': ({ me, body }) => {
    const job = openTask(me.id, body.taskid)
    if (number(body.status) !== TAKEN_DOWN || job.status !== LISTED) refuse('该任务未上架')
    job.status = TAKEN_DOWN
  },

  '/skill/reflushTask': ({ me, body }) => {
    const job = openTask(me.id, body.id)
    if (job.status !== LISTED) refuse('该任务未上架')
    job.top = seconds()
  },

  '/skill/task/build': (call) => {
    const { me, body } = call
    const job = ownJob(me.id, body.taskid)
    const { id: refid, idstr, title, ads, original } = job
    if (original) refuse('该订单无需支付')
    const amount = sumFor(job, body.amount)
    const line = { itemid: refid, idstr, name: title, ads, nums: 1, amount }
    return buildOrder(call, {
      optype: KIND.TASK,
      title,
      usage: USAGE.SKILL,
      refid,
      items: [{ id: nextId('orderLine'), ...line }],
    })
  },
})

addDesk('skillTasks', {
  title: '技能任务',
  rows: () =>
    skill.jobs
      .filter(({ original }) => !original)
      .map((job) => ({
        id: job.id,
        text: [
          publicProfile(job.userid).nick,
          job.title,
          `¥${text(amountOf(job))}/${job.price}`,
          awaitsStaff(job) ? '待审核' : ['待付定金', '已上架', '已下架'][job.status],
        ].join(' · '),
        actions: awaitsStaff(job)
          ? ['上架']
          : job.status === LISTED && !job.opuserid
            ? ['下架']
            : [],
      })),
  actions: {
    下架: ({ id }) => {
      const job = findJob(Number(id))
      if (job?.status !== LISTED || job.opuserid) return
      Object.assign(job, { status: TAKEN_DOWN, ischeck: 2, blocked: true })
      sendNotice(job.userid, '任务已被下架', `「${job.title}」不符合发布规范`, CONSOLE)
    },
    上架: ({ id }) => {
      const job = findJob(Number(id))
      if (!job || !awaitsStaff(job)) return
      job.blocked = false
      list(job)
      sendNotice(job.userid, '任务已上架', `「${job.title}」已通过审核`, CONSOLE)
    },
  },
})
