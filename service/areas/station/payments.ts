import type { PayingProject } from '@/areas/funding/consoleRecord'
import { CLOSED, closingReason, KIND, orderSum, UNPAID } from '@/areas/order/orderRecord'
import { area, handlers, number, page, refuse } from '../../core/area'
import { ownProject, projectsOf } from '../funding/projects'
import { putBack, withdrawFrom } from '../funding/payouts'
import { isPayable, leftOf } from '../funding/stationMoney'
import {
  toBuyerView,
  changeOrder,
  endOrder,
  findOrder,
  onFunds,
  onOrders,
  orderLink,
  ordersOfKind,
  ownOrder,
  confirmPayment,
  notify,
  type Order,
} from '../order/orders'
import { sendNotice } from '../user/notices'
import {
  endWithdrawal,
  FAILED,
  findWithdrawal,
  isOpen,
  onWithdrawals,
  PAID_OUT,
  type Withdrawal,
} from '../user/withdrawals'
import { pendingWithdrawals } from './members'
import { requireStation, onLeave } from './stations'

/**
 * Stations pay for orders with the money of their projects. Each order waits for a withdrawal of the same amount, and
 * both end together.
 */

onFunds((call, order) => {
  const project = ownProject(call.me, call.body.yyaid, 'F003')
  if (!isPayable(project)) refuse('该项目的可用金额不足')
  const { id } = withdrawFrom(call, project, {
    amount: orderSum(order),
    ratio: 0,
    bank: { bankname: '应援订单', bankno: order.ordersn, realname: call.me.nickname },
    remark: order.title,
    note: { orderid: order.id },
  })
  changeOrder(order, { note: { ...order.note, withdrawal: id } })
})

const waitingOrder = ({ note }: Withdrawal) => {
  const order = findOrder(number(note?.orderid))
  return order?.status === UNPAID ? order : undefined
}

onWithdrawals('project', {
  paidOut(withdrawal) {
    const order = waitingOrder(withdrawal)
    if (order) confirmPayment(order)
  },
  failed(withdrawal) {
    const order = waitingOrder(withdrawal)
    if (order) endOrder(order, CLOSED, withdrawal.outcome)
  },
})

const withdrawalFor = ({ note }: Order) => findWithdrawal(note?.withdrawal)

/** Returns money that was already paid out, and marks the withdrawal as failed. */
function takeBack(withdrawal: Withdrawal, why: string) {
  Object.assign(withdrawal, { status: FAILED, outcome: why })
  putBack(withdrawal.refid, withdrawal.amount)
}

/** Kinds of orders that can be paid with project money. */
const KINDS = [KIND.RESOURCE, KIND.CHARITY]

for (const kind of KINDS) {
  onOrders(kind, {
    about: ({ channel }) => channel === 'prjpay',
    closed(order) {
      const withdrawal = withdrawalFor(order)
      // The withdrawal was paid out, but the order could no longer be paid.
      if (withdrawal?.status === PAID_OUT) takeBack(withdrawal, '订单已关闭，款项已退回项目')
      if (!withdrawal || !isOpen(withdrawal)) return
      notify(order, 'lapsed')
      // Unlink the order first: it is already being closed.
      withdrawal.note = {}
      endWithdrawal(withdrawal, FAILED, '订单已取消')
    },
    refunded(order) {
      const withdrawal = withdrawalFor(order)
      if (withdrawal) takeBack(withdrawal, '订单已退款，款项已退回项目')
    },
    /** The supervisors, while the withdrawal is open. */
    assignees(order) {
      const withdrawal = withdrawalFor(order)
      if (!withdrawal || !isOpen(withdrawal)) return undefined
      return {
        userids: withdrawal.supervisors.map(({ userid }) => userid),
        order: `「${order.title}」`,
        task: '审核',
        page: `/pages/idols/station/audit_finance?id=${withdrawal.id}`,
      }
    },
  })
}

/**
 * Withdrawals from projects, and orders paid with them, belong to the station. When a member leaves, the head takes over
 * theirs and is notified of the outcome.
 */
onLeave((gone, station) => {
  const { userid } = station
  for (const withdrawal of pendingWithdrawals(station)) {
    if (withdrawal.userid === gone) withdrawal.userid = userid
  }
  const isTheirs = (order: Order) =>
    order.userid === gone && order.channel === 'prjpay' && !closingReason(order)
  for (const order of KINDS.flatMap(ordersOfKind).filter(isTheirs)) {
    changeOrder(order, { userid })
    const about = `「${order.title}」的下单人已离开粉丝站`
    sendNotice(userid, '应援订单已转给您', about, orderLink(order))
  }
})

area({
  '/idols/payment/projects': ({ me, body }) => {
    const rows = projectsOf(requireStation(me.id, 'F003').id).filter(isPayable)
    return {
      list: page(rows.reverse(), body).map((project): PayingProject => {
        const { id, title, ads } = project
        return { id, title, ads, lstAmount: leftOf(project) }
      }),
    }
  },

  // Orders that are paid with project money use separate paths.
  '/thirdpay': (call) => ({ datas: toBuyerView(ownOrder(call)) }),
  '/thirdpay/resource': (call) => handlers['/resource/order/build']!(call),
  '/thirdpay/benefit': (call) => handlers['/benefit/order/build']!(call),
  '/thirdpay/custom': () => refuse('支付渠道对接中...'),
})
