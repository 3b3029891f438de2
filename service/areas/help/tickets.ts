import type { Ticket } from '@/areas/help/ticketRecord'
import { area, number, refuse, text } from '../../core/area'
import { onTime, seconds } from '../../core/clock'
import { db, nextId, records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { sendNotice } from '../user/notices'

/** Tickets: so far those in which a buyer asks for money back, and the other side has to answer. */

export const NEW = 0
/** Finished, the second by customer service. */
export const DONE = 1
export const RULED = 2

/** So long the other side can answer; then it has agreed. */
export const ANSWER_TIME = 48 * 3600

/** What a refund is about: market goods, or a skill task. */
export type Disputed = 1 | 2

export interface Dispute extends Ticket {
  reftype: Disputed
  /** The order whose money is asked for. */
  orderid: number
}

export const tickets = records(() => ({ disputes: [] as Dispute[] }))

interface Outcome {
  /** The buyer gets the money back. */
  refund: (dispute: Dispute) => void
  /** The deal goes on. */
  goOn: (dispute: Dispute) => void
}
const outcomes = new Map<Disputed, Outcome>()

/** What the end of a dispute does to the order that it is about. */
export const onOutcome = (about: Disputed, outcome: Outcome) => void outcomes.set(about, outcome)

type Request = Pick<
  Dispute,
  'reftype' | 'refid' | 'orderid' | 'userid' | 'refuserid' | 'title' | 'data' | 'attchs'
>

/** A buyer asks for money back. */
export function openDispute(request: Request, stime = seconds()): Dispute {
  const id = nextId('ticket', 9001)
  const dispute: Dispute = {
    ...request,
    id,
    sn: `T${stime}${id}`,
    video: '',
    status: NEW,
    isclose: 0,
    isreject: 0,
    isclient: 0,
    addtime: stime,
    score: 0,
    refunds: { datas: { reason: request.title, reject: '', stime }, sjstr: '' },
  }
  tickets.disputes.unshift(dispute)
  sendNotice(
    dispute.refuserid,
    '买家申请退款',
    `理由：${dispute.title}。请在48小时内处理，超时将自动退款`,
    `/pages/helpcenter/state_detail?id=${id}`,
  )
  return dispute
}

/** An open dispute has no answer yet, or one that customer service may still change. */
const isOpen = ({ status }: Dispute) => status === NEW
const isUnanswered = (dispute: Dispute) => isOpen(dispute) && !dispute.isreject

function end(dispute: Dispute, status: number, outcome: keyof Outcome) {
  if (!isOpen(dispute)) return
  dispute.status = status
  outcomes.get(dispute.reftype)?.[outcome](dispute)
}

/** The other side agrees to the refund, with a word or by its silence. */
export const agree = (dispute: Dispute) => end(dispute, DONE, 'refund')

/** The buyer no longer wants the money back. */
export const withdraw = (dispute: Dispute) => end(dispute, DONE, 'goOn')

/** The other side refuses, and says why. */
export function reject(dispute: Dispute, why: string) {
  if (!isUnanswered(dispute)) refuse('该退款申请已处理')
  if (!why.trim()) refuse('请填写拒绝退款的理由')
  dispute.isreject = 1
  dispute.refunds!.datas.reject = why.trim()
}

/** Customer service decides, once the buyer has asked for it. */
function rule(dispute: Dispute, outcome: keyof Outcome, ruling: string) {
  dispute.refunds!.sjstr = ruling
  end(dispute, RULED, outcome)
}

onTime(() => {
  for (const dispute of tickets.disputes) {
    if (isUnanswered(dispute) && dispute.addtime + ANSWER_TIME <= seconds()) agree(dispute)
  }
})

/** Only the two sides see a dispute. */
function disputeOf(userid: number, id: unknown): Dispute {
  const found = tickets.disputes.find((dispute) => dispute.id === number(id))
  const isTheirs = found && [found.userid, found.refuserid].includes(userid)
  return isTheirs ? found : refuse('工单不存在')
}

area({
  '/hcenter/event/detail': ({ me, body }) => {
    const { refunds, ...ticket } = disputeOf(me.id, body.eventid)
    return { event: { ...ticket, refunds: refunds && JSON.stringify(refunds) } }
  },

  '/hcenter/event/reject': ({ me, body }) => {
    const dispute = disputeOf(me.id, body.eventid)
    if (dispute.refuserid !== me.id) refuse('您暂无权限')
    reject(dispute, text(body.data))
  },
})

const name = (userid: number) => db.users.find(({ id }) => id === userid)?.nickname ?? ''

function stateOf({ isreject, isclient, status }: Dispute): string {
  if (status !== NEW) return '已结束'
  if (isclient) return '等待客服裁决'
  return isreject ? '卖家已拒绝' : '等待卖家答复'
}

function actionsOf(dispute: Dispute): string[] {
  if (!isOpen(dispute)) return []
  if (dispute.isclient) return ['裁决退款', '裁决不退款']
  return dispute.isreject ? ['买家申请裁决'] : ['卖家同意', '卖家拒绝']
}

const act =
  (work: (dispute: Dispute, fields: Record<string, string>) => void) =>
  (fields: Record<string, string>) => {
    const dispute = tickets.disputes.find(({ id }) => id === Number(fields.id))
    if (dispute) work(dispute, fields)
  }

addDesk('disputes', {
  title: '退款纠纷',
  rows: () =>
    tickets.disputes.map((dispute) => ({
      id: dispute.id,
      text: `${name(dispute.userid)} → ${name(dispute.refuserid)} · ${dispute.title} · ${stateOf(dispute)}`,
      actions: actionsOf(dispute),
    })),
  actions: {
    卖家同意: act(agree),
    卖家拒绝: act((dispute, { why }) => reject(dispute, why || '物品与描述一致，已寄出')),
    买家申请裁决: act((dispute) => (dispute.isclient = 1)),
    裁决退款: act((dispute) => rule(dispute, 'refund', '经核实支持买家，款项已原路退回。')),
    裁决不退款: act((dispute) => rule(dispute, 'goOn', '经核实物品与描述一致，交易继续。')),
  },
})
