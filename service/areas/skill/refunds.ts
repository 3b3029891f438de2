import { DISPUTED } from '@/areas/help/ticketRecord'
import { KIND, REFUNDED, REFUNDING } from '@/areas/order/orderRecord'
import { REFUND_SETTLED, TAKEN_DOWN } from '@/areas/skill/skillRecord'
import { area, number, refuse, refuseAccess, text, uploadsOf, typedText } from '../../core/area'
import { beforeAccountDeletion, onAccountDeletion } from '../../core/db'
import { agree, openDispute, openTicket } from '../help/tickets'
import { requestRefund } from '../order/afterSales'
import { endOrder, onOrders, type Assignees, type Order } from '../order/orders'
import type { Job } from './job'
import { CONSOLE, disputeAbout, findJob, jobOf, countedPayments, refundOf, skill } from './skill'

/** Refunds for tasks and services. */

/** Refunds all payments for a job. */
function payBack(job: Job) {
  for (const payment of countedPayments(job)) endOrder(payment, REFUNDED)
}

/**
 * Refunds the other payments, too: a refund request names only one order, but applies to the whole job. Money that the
 * executor has already received can't be refunded.
 */
function refunded(order: Order) {
  const job = findJob(order.refid)
  if (job?.isconfirm) refuse('款项已转出，无法退款')
  if (!job || disputeAbout(job)?.orderid !== order.id) return
  for (const payment of countedPayments(job)) if (payment !== order) endOrder(payment, REFUNDED)
}

/** Returns the executor to notify about an order. If a job has several payments, only the newest one notifies. */
function assignees(order: Order): Assignees | undefined {
  const job = findJob(order.refid)
  if (!job?.opuserid || (countedPayments(job)[0] ?? order) !== order) return undefined
  const task = job.reported ? '交易' : '服务'
  return { userids: [job.opuserid], order: `「${job.title}」`, task, page: CONSOLE }
}

for (const kind of [KIND.SERVICE, KIND.TASK]) onOrders(kind, { refunded, assignees })

area({
  '/skill/task/refund': ({ me, body }) => {
    const job = jobOf(number(body.taskid))
    if (job.userid !== me.id) refuseAccess()
    const { refundstatus, eventid } = refundOf(job)
    if (refundstatus || eventid) refuse('该订单的退款申请已处理', REFUND_SETTLED)
    const [payment] = countedPayments(job)
    if (job.isconfirm || !payment) return refuse('该订单无法申请退款')
    const title = text(body.title)
    const data = typedText(body.data, 1000)
    if (!title) refuse('请选择退款理由')
    if (!data) refuse('请填写您的退款理由描述')

    const attchs = uploadsOf(body.thumbs)
    const about = { reftype: DISPUTED.JOB, refid: job.id, orderid: payment.id } as const
    const request = { ...about, userid: me.id, title, data, attchs }
    // Without an executor, nobody can object to the refund.
    if (!job.opuserid) return agree(openTicket(request))
    const dispute = openDispute({ ...request, refuserid: job.opuserid })
    requestRefund(payment, title, { status: REFUNDING, eventid: dispute.id })
  },

  /** The executor agrees to the refund. */
  '/skill/task/drawback': ({ me, body }) => {
    const job = jobOf(number(body.taskid))
    const dispute = job.opuserid === me.id && disputeAbout(job)
    agree(dispute || refuse('没有需要处理的退款'))
  },
})

beforeAccountDeletion(({ id }) => {
  const job = skill.jobs.find(
    (row) =>
      [row.userid, row.opuserid].includes(id) &&
      row.opuserid &&
      !row.isconfirm &&
      countedPayments(row).length,
  )
  if (job) refuse(`「${job.title}」尚未完成，完成后才能注销账号`)
})

/** A user who deletes their account gets back what they paid for tasks without an executor. */
onAccountDeletion(({ id }) => {
  for (const job of skill.jobs) {
    job.candidates = job.candidates.filter((userid) => userid !== id)
    if (job.userid === id && !job.opuserid) {
      payBack(job)
      job.status = TAKEN_DOWN
    }
  }
})
