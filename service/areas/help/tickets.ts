import {
  isOpen,
  NEW,
  OPEN,
  RATED,
  SETTLED,
  type Attached,
  type Reply,
  type Ticket,
} from '@/areas/help/ticketRecord'
import { closingReason, REFUNDED, REFUNDING } from '@/areas/order/orderRecord'
import { DAY, HOUR } from '@/libs/core/dates'
import { refuse } from '../../core/area'
import { onClockTick, seconds } from '../../core/clock'
import { nextId, records } from '../../core/db'
import { resumeOrder } from '../order/afterSales'
import { notifyUsers, NOTICES } from '../order/news'
import { endOrder, findOrder } from '../order/orders'

/** Tickets: questions to customer service, and refund requests that the other side has to decide. */

/** Time that the other side has to decide on a refund. No decision counts as consent. */
export const ANSWER_TIME = 48 * HOUR
/** Days that the buyer has to appeal against a refusal. After that, the order continues. */
const RULING_DAYS = 7

export interface StoredTicket extends Ticket {
  /** The order that the ticket is about, or 0. */
  orderid: number
  categoryid: number
  /** The fan station whose project the ticket complains about, or 0. */
  sid: number
  /** Whether the author has unread replies. */
  isnew: boolean
  /** Time at which the other side refused the refund. */
  rejected?: number
  /** Time at which customer service decided about the refund. The decision is final. */
  ruled?: number
}

export interface StoredReply extends Omit<Reply, 'user'> {
  eventid: number
}

const kept = records(() => ({
  /** Newest first. */
  tickets: [] as StoredTicket[],
  /** Oldest first. */
  replies: [] as StoredReply[],
}))

export const findTickets = (wanted: (ticket: StoredTicket) => boolean) =>
  kept.tickets.filter(wanted)

export const findTicket = (wanted: (ticket: StoredTicket) => boolean) => kept.tickets.find(wanted)

export const repliesTo = ({ id }: Ticket) => kept.replies.filter(({ eventid }) => eventid === id)

/** Number of a user's tickets with unread replies. */
export const unseenTickets = (userid: number) =>
  kept.tickets.filter((ticket) => ticket.userid === userid && ticket.isnew).length

type Question = Pick<Ticket, 'userid' | 'title' | 'data'> & Partial<StoredTicket>

export function openTicket(question: Question, stime = seconds()): StoredTicket {
  const id = nextId('ticket', 9001)
  const ticket: StoredTicket = {
    id,
    sn: `T${stime}${id}`,
    attchs: [],
    video: '',
    status: NEW,
    isclose: 0,
    isreject: 0,
    isclient: 0,
    refuserid: 0,
    refid: 0,
    reftype: 0,
    addtime: stime,
    score: 0,
    refunds: null,
    orderid: 0,
    categoryid: 0,
    sid: 0,
    isnew: false,
    ...question,
  }
  kept.tickets.unshift(ticket)
  return ticket
}

/** Adds a reply to a ticket. User id 0 is customer service. */
export function answer(
  ticket: StoredTicket,
  userid: number,
  { data, attchs = [], video = '' }: { data: string } & Partial<Attached>,
  addtime = seconds(),
) {
  if (!isOpen(ticket)) refuse('该工单已结束处理')
  const id = nextId('ticketReply')
  kept.replies.push({ id, eventid: ticket.id, userid, data, attchs, video: video ?? '', addtime })
  if (userid === ticket.userid) return
  ticket.isnew = true
  // A refund request keeps waiting for the other side, whatever customer service replies.
  if (!userid && !ticket.reftype) ticket.status = OPEN
}

/** Closes a ticket with its author's rating. This withdraws an open refund request. */
export function rate(ticket: StoredTicket, score: number) {
  if (!isOpen(ticket)) refuse('该工单已结束处理')
  if (!Number.isInteger(score) || score < 1 || score > 5) refuse('请选择评分')
  if (ticket.reftype) withdraw(ticket)
  Object.assign(ticket, { status: RATED, isclose: 1, score, isnew: false })
}

/** Closes a ticket on behalf of customer service. */
export const close = (ticket: StoredTicket) =>
  void Object.assign(ticket, { status: SETTLED, isclose: 1 })

/** Reopens a ticket whose author is not satisfied with the outcome. */
export function reopen(ticket: StoredTicket) {
  if (ticket.reftype) refuse('该工单已结束处理')
  if (findOrder(ticket.orderid)?.status === REFUNDED) refuse('该订单已退款')
  Object.assign(ticket, { status: OPEN, isclose: 0 })
}

/* Refunds. */

type RefundQuestion = Question &
  Required<Pick<StoredTicket, 'reftype' | 'refid' | 'orderid' | 'refuserid' | 'attchs'>>

/** Opens a buyer's refund request. */
export function openDispute(request: RefundQuestion, stime = seconds()): StoredTicket {
  const datas = { reason: request.title, reject: '', stime }
  const dispute = openTicket({ ...request, refunds: { datas, sjstr: '' } }, stime)
  // Sample requests may be past the deadline: don't notify anybody about them.
  if (stime + ANSWER_TIME > seconds()) {
    const { id: ticket, title: more, refuserid } = dispute
    notifyUsers(NOTICES.disputed.assignees, [refuserid], { ticket, more })
  }
  return dispute
}

const isUnanswered = (ticket: StoredTicket) =>
  !!ticket.reftype && isOpen(ticket) && !ticket.isreject

/** Refunds the order, or lets it continue. Both sides get a notice with the reason. */
function settle(dispute: StoredTicket, isPaidBack: boolean, why?: string) {
  const order = findOrder(dispute.orderid)
  if (order && isPaidBack) endOrder(order, REFUNDED, why)
  else if (order?.status === REFUNDING) resumeOrder(order, why!)
  dispute.status = SETTLED
}

/** Accepts the refund on behalf of the other side. */
export function agree(dispute: StoredTicket) {
  if (!isUnanswered(dispute)) refuse('该退款申请已处理')
  settle(dispute, true)
}

/** Withdraws the buyer's refund request. */
export const withdraw = (dispute: StoredTicket) => settle(dispute, false, '的买家已取消退款')

/** Refuses the refund on behalf of the other side, with a reason. */
export function reject(dispute: StoredTicket, why: string) {
  if (!isUnanswered(dispute)) refuse('该退款申请已处理')
  if (!why.trim()) refuse('请填写拒绝退款的理由')
  answer(dispute, dispute.refuserid, { data: why.trim() })
  Object.assign(dispute, { isreject: 1, rejected: seconds() })
  dispute.refunds!.datas.reject = why.trim()
  const facts = { ticket: dispute.id, more: why.trim(), days: RULING_DAYS }
  notifyUsers(NOTICES.rejected.buyer, [dispute.userid], facts)
}

/** Asks customer service to decide, because the buyer doesn't accept the refusal. */
export function callForRuling(dispute: StoredTicket) {
  if (!isOpen(dispute) || !dispute.isreject || dispute.isclient) refuse('暂无法申请客服裁决')
  dispute.isclient = 1
  const order = `「${findOrder(dispute.orderid)?.title}」`
  notifyUsers(NOTICES.rulingAsked.assignees, [dispute.refuserid], { ticket: dispute.id, order })
}

/** Decides as customer service, for the buyer or for the other side. */
export function rule(dispute: StoredTicket, isForBuyer: boolean, ruling: string) {
  answer(dispute, 0, { data: ruling })
  dispute.refunds!.sjstr = ruling
  dispute.ruled = seconds()
  settle(dispute, isForBuyer, isForBuyer ? '经客服裁决退款' : '经客服裁决不退款')
}

/** Ends a request whose buyer has not appealed in time. */
const lapse = (dispute: StoredTicket) =>
  settle(dispute, false, `在${RULING_DAYS}天内未申请客服裁决`)

onClockTick(() => {
  const isDue = (since = Infinity, time: number) => since + time <= seconds()
  for (const dispute of kept.tickets.filter((ticket) => ticket.reftype && isOpen(ticket))) {
    const { orderid, addtime, isreject, isclient, rejected } = dispute
    const order = findOrder(orderid)
    // The order was refunded or cancelled by other means.
    if (order && closingReason(order)) dispute.status = SETTLED
    else if (!isreject && isDue(addtime, ANSWER_TIME)) {
      settle(dispute, true, `退款申请超过${ANSWER_TIME / HOUR}小时未处理`)
    } else if (!isclient && isDue(rejected, RULING_DAYS * DAY)) lapse(dispute)
  }
})
