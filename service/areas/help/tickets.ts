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
import { endOf, REFUNDED, REFUNDING } from '@/areas/order/orderRecord'
import { DAY, HOUR } from '@/libs/core/dates'
import { refuse } from '../../core/area'
import { onTime, seconds } from '../../core/clock'
import { nextId, records } from '../../core/db'
import { resumeOrder } from '../order/afterSales'
import { notifyUsers, NEWS } from '../order/news'
import { endOrder, findOrder } from '../order/orders'

/** Tickets: what people ask customer service, and refunds to which the other side has to answer. */

/** So long the other side of a refund can answer; then it has agreed. */
export const ANSWER_TIME = 48 * HOUR
/** So long the buyer can take a refusal further; then the order goes on. */
const RULING_DAYS = 7

export interface StoredTicket extends Ticket {
  /** The order that it is about, 0 for none. */
  orderid: number
  categoryid: number
  /** The fan station whose project it complains about, 0 for none. */
  sid: number
  /** Its author has not seen the last answer. */
  isnew: boolean
  /** When the other side has refused the refund. */
  rejected?: number
}

export interface StoredReply extends Omit<Reply, 'user'> {
  eventid: number
}

const kept = records(() => ({
  /** The newest first. */
  tickets: [] as StoredTicket[],
  /** The oldest first. */
  replies: [] as StoredReply[],
}))

export const findTickets = (wanted: (ticket: StoredTicket) => boolean) =>
  kept.tickets.filter(wanted)

export const findTicket = (wanted: (ticket: StoredTicket) => boolean) => kept.tickets.find(wanted)

export const repliesTo = ({ id }: Ticket) => kept.replies.filter(({ eventid }) => eventid === id)

/** Tickets of a user with an answer that they have not seen. */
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

/** Somebody answers in a ticket; 0 is customer service. */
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
  // A refund waits for the other side, whatever is said meanwhile.
  if (!userid && !ticket.reftype) ticket.status = OPEN
}

/** The author rates what became of the ticket, and ends it. Who has asked for money back no longer does. */
export function rate(ticket: StoredTicket, score: number) {
  if (!isOpen(ticket)) refuse('该工单已结束处理')
  if (!Number.isInteger(score) || score < 1 || score > 5) refuse('请选择评分')
  if (ticket.reftype) withdraw(ticket)
  Object.assign(ticket, { status: RATED, isclose: 1, score, isnew: false })
}

/** Customer service has done what it could. */
export const close = (ticket: StoredTicket) =>
  void Object.assign(ticket, { status: SETTLED, isclose: 1 })

/** The author is not done with it after all. */
export function reopen(ticket: StoredTicket) {
  if (ticket.reftype) refuse('该工单已结束处理')
  Object.assign(ticket, { status: OPEN, isclose: 0 })
}

/* Refunds. */

type RefundQuestion = Question &
  Required<Pick<StoredTicket, 'reftype' | 'refid' | 'orderid' | 'refuserid' | 'attchs'>>

/** A buyer asks for money back. */
export function openDispute(request: RefundQuestion, stime = seconds()): StoredTicket {
  const datas = { reason: request.title, reject: '', stime }
  const dispute = openTicket({ ...request, refunds: { datas, sjstr: '' } }, stime)
  // Samples can be older than that.
  if (stime + ANSWER_TIME > seconds()) {
    const { id: ticket, title: more, refuserid } = dispute
    notifyUsers(NEWS.disputed.assignees, [refuserid], { ticket, more })
  }
  return dispute
}

const isUnanswered = (ticket: StoredTicket) =>
  !!ticket.reftype && isOpen(ticket) && !ticket.isreject

/** The order is paid back, or it goes on. Both sides get a notice with the reason. */
function settle(dispute: StoredTicket, isPaidBack: boolean, why?: string) {
  const order = findOrder(dispute.orderid)
  if (order && isPaidBack) endOrder(order, REFUNDED, why)
  else if (order?.status === REFUNDING) resumeOrder(order, why!)
  dispute.status = SETTLED
}

/** The other side agrees to the refund, with a word or by its silence. */
export function agree(dispute: StoredTicket) {
  if (!isUnanswered(dispute)) refuse('该退款申请已处理')
  settle(dispute, true)
}

/** The buyer no longer wants the money back. */
export const withdraw = (dispute: StoredTicket) => settle(dispute, false, '的买家已取消退款')

/** The other side refuses, and says why. */
export function reject(dispute: StoredTicket, why: string) {
  if (!isUnanswered(dispute)) refuse('该退款申请已处理')
  if (!why.trim()) refuse('请填写拒绝退款的理由')
  answer(dispute, dispute.refuserid, { data: why.trim() })
  Object.assign(dispute, { isreject: 1, rejected: seconds() })
  dispute.refunds!.datas.reject = why.trim()
  const facts = { ticket: dispute.id, more: why.trim(), days: RULING_DAYS }
  notifyUsers(NEWS.rejected.buyer, [dispute.userid], facts)
}

/** The buyer does not accept the refusal. */
export function callForRuling(dispute: StoredTicket) {
  if (!isOpen(dispute) || !dispute.isreject || dispute.isclient) refuse('暂无法申请客服裁决')
  dispute.isclient = 1
  const order = `「${findOrder(dispute.orderid)?.title}」`
  notifyUsers(NEWS.rulingAsked.assignees, [dispute.refuserid], { ticket: dispute.id, order })
}

/** Customer service decides for the buyer or for the other side. */
export function rule(dispute: StoredTicket, isForBuyer: boolean, ruling: string) {
  answer(dispute, 0, { data: ruling })
  dispute.refunds!.sjstr = ruling
  settle(dispute, isForBuyer, isForBuyer ? '经客服裁决退款' : '经客服裁决不退款')
}

/** The buyer lets the refusal stand. */
const lapse = (dispute: StoredTicket) =>
  settle(dispute, false, `在${RULING_DAYS}天内未申请客服裁决`)

onTime(() => {
  const isDue = (since = Infinity, time: number) => since + time <= seconds()
  for (const dispute of kept.tickets.filter((ticket) => ticket.reftype && isOpen(ticket))) {
    const { orderid, addtime, isreject, isclient, rejected } = dispute
    const order = findOrder(orderid)
    // The money went back on another way.
    if (order && endOf(order)) dispute.status = SETTLED
    else if (!isreject && isDue(addtime, ANSWER_TIME)) agree(dispute)
    else if (!isclient && isDue(rejected, RULING_DAYS * DAY)) lapse(dispute)
  }
})
