import { isOpen } from '@/areas/help/ticketRecord'
import { db, publicProfile } from '../../core/db'
import { addDesk } from '../../core/operator'
import { sendNotice } from '../user/notices'
import {
  agree,
  answer,
  callForRuling,
  close,
  findTicket,
  findTickets,
  reject,
  rule,
  type StoredTicket,
} from './tickets'

/** The ticket desk of the operator page. It plays customer service and both sides of a refund. */

const name = (userid: number) => publicProfile(userid).nick

function stateOf(ticket: StoredTicket): string {
  const { reftype, isreject, isclient, status } = ticket
  if (!isOpen(ticket)) return '已结束'
  if (!reftype) return status ? '处理中' : '待回复'
  if (isclient) return '等待客服裁决'
  return isreject ? '卖家已拒绝' : '等待卖家答复'
}

function actionsOf(ticket: StoredTicket): string[] {
  if (!isOpen(ticket)) return []
  const talk = ['回复', '附文件回复']
  // Claims are closed at their own desk.
  if (!ticket.reftype) return ticket.step ? talk : [...talk, '结案']
  if (ticket.isclient) return ['裁决退款', '裁决不退款', ...talk]
  return ticket.isreject ? ['买家申请裁决', ...talk] : ['卖家同意', '卖家拒绝', ...talk]
}

type Fields = Record<string, string>

const act = (work: (ticket: StoredTicket, fields: Fields) => void) => (fields: Fields) => {
  const ticket = findTicket(({ id }) => id === Number(fields.id))
  if (ticket) work(ticket, fields)
}

/** Replies as customer service, and notifies everybody involved in the ticket. */
function reply(ticket: StoredTicket, data: string, attchs: string[] = []) {
  answer(ticket, 0, { data, attchs })
  const link = `/pages/helpcenter/state_detail?id=${ticket.id}`
  for (const userid of [ticket.userid, ticket.refuserid]) {
    if (userid) sendNotice(userid, '客服已回复您的工单', ticket.title, link)
  }
}

/** Creates a document for customer service to attach, and returns its path. */
function documentAbout({ sn, title }: StoredTicket): string {
  const path = `/upfile/hcenter/${crypto.randomUUID()}.txt`
  const bytes = new TextEncoder().encode(
    `工单 ${sn}\n${title}\n\n处理说明：已核实，详见工单回复。\n`,
  )
  db.files.set(path, { type: 'text/plain; charset=utf-8', bytes })
  return path
}

addDesk('tickets', {
  title: '工单',
  rows: () =>
    findTickets(() => true).map((ticket) => ({
      id: ticket.id,
      text: [
        ticket.reftype ? `${name(ticket.userid)} → ${name(ticket.refuserid)}` : name(ticket.userid),
        ticket.title,
        stateOf(ticket),
      ].join(' · '),
      actions: actionsOf(ticket),
    })),
  actions: {
    回复: act((ticket, { data }) => reply(ticket, data || '您好，已收到您的反馈，我们正在核实。')),
    附文件回复: act((ticket, { data }) =>
      reply(ticket, data || '处理说明请见附件。', [documentAbout(ticket)]),
    ),
    结案: act((ticket) => {
      close(ticket)
      const link = `/pages/helpcenter/state_detail?id=${ticket.id}`
      sendNotice(ticket.userid, '您的工单已结案', ticket.title, link)
    }),
    卖家同意: act(agree),
    卖家拒绝: act((ticket, { why }) => reject(ticket, why || '物品与描述一致，已寄出')),
    买家申请裁决: act(callForRuling),
    裁决退款: act((ticket) => rule(ticket, true, '经核实支持买家，款项已原路退回。')),
    裁决不退款: act((ticket) => rule(ticket, false, '经核实物品与描述一致，交易继续。')),
  },
})
