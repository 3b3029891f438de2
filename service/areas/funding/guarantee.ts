/*
 * Lets a supporter claim the guarantee of a paid order and leads the claim through its steps until
 * it is closed. A claim is a ticket with a step, and the order points to it through eventid. That
 * link prevents a second claim and lets a refund find the ticket. The desk moves the same ticket
 * forward or closes it, and notifies through the ticket's order.
 */
import { isOpen, OPEN } from '@/areas/help/ticketRecord'
import { KIND, PAID } from '@/areas/order/orderRecord'
import { DAY } from '@/libs/core/dates'
import { area, refuse, text, typedText } from '../../core/area'
import { seconds } from '../../core/clock'
import { db } from '../../core/db'
import { addDesk } from '../../core/operator'
import { close, findTicket, findTickets, openTicket, type StoredTicket } from '../help/tickets'
import { changeOrder, findOrder, onOrders, ownOrder, notify, type Order } from '../order/orders'

/** Supporters claim the guarantee, and customer service handles the claim in several steps. */

/** A claim is possible for this time after the order. */
const TERM = 120 * DAY
const COMPLAINTS = 3

const isGuaranteed = ({ premoney = 0, status, stime }: Order) =>
  premoney > 0 && status === PAID && stime + TERM > seconds()

onOrders(KIND.FUNDING, {
  shown: (order) => ({ issecurity: isGuaranteed(order) ? 1 : 0 }),
  /** A refund settles the claim, too. */
  refunded({ eventid }) {
    // Requires a step as well as the id, so that a ticket that isn't a claim is never closed here.
    const claim = findTicket(({ id, step }) => id === eventid && !!step)
    if (claim && isOpen(claim)) close(claim)
  },
})

area({
  '/idols/hcenter/security': (call) => {
    const { me, body } = call
    const order = ownOrder(call)
    const data = typedText(body.data, 1000)
    const attchs = Array.isArray(body.attchs) ? body.attchs.map(text).slice(0, 9) : []
    // Comes before the check of the term, so someone with a claim is sent to its ticket even after
    // the 120 days.
    if (order.eventid) refuse('您已申请过赔付，请在工单中查看进度')
    if (order.optype !== KIND.FUNDING || !isGuaranteed(order)) refuse('已过理赔期限,无法申请赔付.')
    if (!data) refuse('工单回复内容不允许为空.')
    if (!attchs.every((path) => db.files.has(path))) refuse('请重新上传附件')
    const { id } = openTicket({
      userid: me.id,
      title: `安心应援赔付：${order.title}`,
      data,
      attchs,
      orderid: order.id,
      categoryid: COMPLAINTS,
      step: { step: 0, marks: ['', '', '', ''] },
    })
    changeOrder(order, { eventid: id })
  },
})

/** Number of steps after the claim itself. */
const STEPS = 3

function goOn(ticket: StoredTicket, note: string) {
  // Each note is stored at the index of the step it opens: from step 0, the note goes to marks[1]
  // and step becomes 1. At step 3, the last of the four marks, nothing more happens.
  const { step, marks } = ticket.step!
  if (step >= STEPS) return
  ticket.step = { step: step + 1, marks: marks.with(step + 1, note) }
  Object.assign(ticket, { status: OPEN, isnew: true })
  notify(findOrder(ticket.orderid)!, 'claimGoesOn', note || ticket.title)
}

const act =
  (work: (ticket: StoredTicket, note: string) => void) =>
  ({ id, note = '' }: Record<string, string>) => {
    const found = findTicket((ticket) => ticket.id === Number(id) && !!ticket.step)
    if (found) work(found, note)
  }

addDesk('guarantees', {
  title: '安心应援赔付',
  rows: () =>
    findTickets(({ step }) => !!step).map((ticket) => ({
      id: ticket.id,
      text: `${ticket.title} · 第${ticket.step!.step + 1}步`,
      actions: isOpen(ticket) ? ['下一步', '结案'] : [],
    })),
  actions: {
    下一步: act(goOn),
    结案: act((ticket) => {
      close(ticket)
      notify(findOrder(ticket.orderid)!, 'claimEnded')
    }),
  },
})
