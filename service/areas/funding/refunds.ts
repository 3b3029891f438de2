/*
 * Registers the app's refund requests, the downloadable sales list and the callbacks that tell
 * orders whom to notify. Supporters act on an order of their own, while station members pass
 * through `chosen`, which ties the selected ids to one project of their station before an order
 * changes. The code keeps no state of its own: amounts and statistics are worked out on request
 * from the orders, their payments and the project.
 */
import type { RefundRow, Sales } from '@/areas/funding/consoleRecord'
import { AUCTION } from '@/areas/funding/projectRecord'
import {
  IN_REVIEW,
  isPaid,
  KIND,
  LOST,
  MOST_REASON,
  PAID,
  REFUNDED,
} from '@/areas/order/orderRecord'
import { OrderStatus } from '@/libs/constants'
import { addMoney, formatPrice, toCents } from '@/libs/core/money'
import { area, page, refuse, text, typedText, type Body } from '../../core/area'
import { publicProfile, type UserRecord } from '../../core/db'
import { requireSmsCheck } from '../account/codes'
import { requestRefund, endRefundRequest, rejectRefund } from '../order/afterSales'
import type { Event } from '../order/news'
import {
  toBuyerView,
  endOrder,
  findOrder,
  onOrders,
  ordersOfKind,
  ownOrder,
  type Assignees,
  type Order,
} from '../order/orders'
import { findStation, stationById, usersWithRight } from '../station/stations'
import { LISTS, serveList } from './listFiles'
import { donationOf, ownProject, piecesOf, projectOf, soldOf, type StoredProject } from './projects'
import { paidBackBy, paidFor, paidTo, paymentsFor, postageIn, sumFor, sumOf } from './takings'

/** Supporters request refunds, and the station decides about them. */

const REFUNDS = 'F005'

/** Name of the row for postage in the statistics. */
const POSTAGE = '运费'

/**
 * Callers narrow this by status themselves, as `chosen` does to drop refunded orders.
 */
const ordersOf = ({ id }: StoredProject) =>
  ordersOfKind(KIND.FUNDING).filter((order) => order.refid === id && isPaid(order))

const nameOf = (userid: number) => publicProfile(userid).nick

/**
 * The amount comes from `paidFor`, which the refund also adds up, so the rows shown agree with the
 * sum that is checked there. Pieces are totalled over the items: 2 of one and 3 of another give 5.
 */
const toRow = (order: Order): RefundRow => ({
  id: order.id,
  nickname: nameOf(order.userid),
  title: order.items.map(({ name }) => name).join('、'),
  nums: order.items.reduce((sum, { nums }) => sum + nums, 0),
  amount: paidFor(order),
  remark: order.refund ?? '',
  status: order.status,
})

const isToSend = ({ attchs, shipstatus }: Order) => !!attchs && !shipstatus

/** Returns the members who handle refunds. After a lost auction there is nothing left for them to do. */
function assignees(order: Order, event: Event): Assignees | undefined {
  const { id, sid, title } = projectOf(order.refid)
  // This also silences `packers`, which builds on the result.
  if (toBuyerView(order).isaward === LOST) return undefined
  return {
    // A change of address only concerns the members who ship.
    userids: event === 'moved' ? [] : usersWithRight(REFUNDS, stationById(sid)),
    order: `${nameOf(order.userid)}支持的「${title}」`,
    task: isToSend(order) ? '发货' : '交易',
    page: `/pages/idols/refund?id=${id}`,
  }
}

/** Returns the other members who ship parcels. They may have downloaded the list of addresses. */
function packers(order: Order, event: Event): Assignees | undefined {
  const known = isToSend(order) && assignees(order, event)
  if (!known) return undefined
  const { id, sid } = projectOf(order.refid)
  // Members with both rights are left out because `assignees` covers them already: with 1 and 2
  // handling refunds and 2 and 3 shipping, only 3 remains. For a 'moved' event the known list is
  // empty, so 2 and 3 both stay.
  const userids = usersWithRight(LISTS, stationById(sid)).filter(
    (who) => !known.userids.includes(who),
  )
  // The spread must come first, so that the packers' own members and page replace those of
  // `assignees`, while the order and task texts are kept.
  return { ...known, userids, page: `/pages/idols/waiting?id=${id}` }
}

// Each side is registered separately because it has its own recipients and page.
for (const side of [assignees, packers]) {
  onOrders(KIND.FUNDING, { about: ({ unlisted }) => !unlisted, assignees: side })
}

/**
 * Anything but an array counts as an empty selection, which `chosen` refuses.
 */
const idsIn = (sent: unknown) => (Array.isArray(sent) ? sent.map(Number) : [])

/** Returns the selected orders. Refuses orders of other projects and refunded ones. */
function chosen(me: UserRecord, body: Body) {
  const project = ownProject(me, body.yyaid, REFUNDS)
  if (project.reserve) refuse('开屏应援的费用不支持退款')
  const ids = idsIn(body.orderids)
  const all = ordersOf(project).filter(({ status }) => status !== REFUNDED)
  // The set keeps an order that was sent twice from being counted and ended twice. An id that
  // isn't found becomes undefined and makes the whole selection fail.
  const orders = [...new Set(ids)].map((id) => all.find((order) => order.id === id))
  // The length is checked because `every` is true for an empty list.
  const isWhole = orders.length > 0 && orders.every((order) => order)
  if (!isWhole) refuse('请先选择要退款的操作记录哟.')
  return { project, orders: orders as Order[] }
}

export const SALES_LIST = '/idols/mine/salesexport'

// Gives one row per item of each payment, not per order: a payment for two items with postage
// takes three rows.
serveList(SALES_LIST, (project) => [
  ['订单编号', '用户', '商品', '数量', '金额', '付款时间', '状态'],
  ...ordersOf(project)
    .flatMap(paymentsFor)
    .flatMap(({ ordersn, userid, items, shipfee = 0, paytime, status }) =>
      [...items, ...(shipfee ? [{ name: POSTAGE, nums: 1, amount: shipfee }] : [])].map(
        ({ name, nums, amount }) => [
          ordersn,
          nameOf(userid),
          name,
          String(nums),
          formatPrice(amount),
          paytime,
          OrderStatus[status]!.name,
        ],
      ),
    ),
])

area({
  '/idols/refund/apply': (call) => {
    const order = ownOrder(call)
    if (order.optype !== KIND.FUNDING || !toBuyerView(order).isrefunds) refuse('该订单无法申请退款')
    requestRefund(order, typedText(call.body.remark, MOST_REASON))
  },

  '/idols/refund/cancel': (call) => {
    const order = ownOrder(call)
    if (order.optype !== KIND.FUNDING) refuse('该订单没有申请退款')
    endRefundRequest(order)
  },

  '/idols/refund/orders': ({ me, body }) => {
    const rows = ordersOf(ownProject(me, body.id, REFUNDS)).map(toRow)
    // Filtering comes before paging, so a search covers all orders and not just the current page.
    const name = text(body.query).trim()
    return { list: page(name ? rows.filter((row) => row.nickname.includes(name)) : rows, body) }
  },

  '/idols/refund': (call) => {
    const { project, orders } = chosen(call.me, call.body)
    // The buyer may have withdrawn the request while the station was confirming it.
    const requested = idsIn(call.body.requested)
    // Orders missing from `requested` pass, so the station can also refund an order for which
    // nobody asked.
    if (orders.some(({ id, status }) => requested.includes(id) && status !== IN_REVIEW)) {
      refuse('选中的退款申请已撤销或已处理，请重新选择')
    }
    const sum = addMoney(...orders.map(paidFor))
    // Withdrawn money can't be refunded: with 500 donated and 300 withdrawn, 200 is left, so 200
    // passes and 250 is refused.
    const left = addMoney(donationOf(project), -project.deposit)
    if (toCents(sum) > toCents(left)) refuse('当前退款金额超过剩余金额,无法退款哟.')
    // Comes after the other checks, so a refused selection never gets this far, and before the
    // first order is ended.
    requireSmsCheck(call)
    for (const order of orders) endOrder(order, REFUNDED)
  },

  '/idols/refund/reject': ({ me, body }) => {
    const { orders } = chosen(me, body)
    // Stricter than a refund: each order needs an open request. Checking them all first means that
    // a mixed selection changes nothing.
    if (orders.some(({ status }) => status !== IN_REVIEW)) {
      refuse('您选中的订单中存在未申请退款的订单')
    }
    orders.forEach(rejectRefund)
  },

  '/idols/mine/sales': ({ me, body }) => {
    const project = ownProject(me, body.actid)
    const sold = soldOf(project)
    const paid = paidTo(project)
    const back = paidBackBy(project)
    const goods = project.goods.map(({ id, name, price }) => ({
      name,
      price,
      // An auction sells bid increments, but the statistics show the pieces that were won.
      xsale: project.ostype === AUCTION ? piecesOf(project) : (sold[id] ?? 0),
      refunds: sumFor(id, back),
      amount: sumFor(id, paid),
    }))
    const postage = { refunds: postageIn(back), amount: postageIn(paid) }
    // The postage row also appears if only refunds remain. Its `xsale` is 0 to keep postage out of
    // the total of pieces.
    if (postage.amount || postage.refunds) {
      goods.push({ name: POSTAGE, price: project.postage, xsale: 0, ...postage })
    }
    const stats = {
      price: '--',
      xsale: goods.reduce((sum, { xsale }) => sum + xsale, 0),
      refunds: sumOf(back),
      amount: sumOf(paid),
    }
    return { sales: { goods, stats } satisfies Sales }
  },

  '/idols/weibo': ({ body }) => ({
    weibo: { link: findStation(projectOf(body.refid).sid)?.weibo ?? '' },
  }),

  /** The link shows everybody what was given, but neither address nor remarks. */
  '/user/order/paycertify': ({ body }) => {
    // Expects the order and its buyer, so "12;34" means order 12 of user 34. Both must match the
    // stored order.
    const [id, userid] = text(body.s).split(';').map(Number)
    const order = findOrder(id ?? 0)
    const isTheirs = order && order.userid === userid && order.optype === KIND.FUNDING
    if (!isTheirs || ![PAID, IN_REVIEW].includes(order.status)) refuse('凭证不存在')
    const { ordersn, refid, addtime, paytime, items, premoney } = order
    const amount = addMoney(paidFor(order), premoney ?? 0)
    return {
      order: {
        id,
        refid,
        userid,
        ordersn,
        addtime,
        paytime,
        amount,
        user: publicProfile(userid),
        items: items.map(({ name, ads }) => ({ name, ads })),
      },
    }
  },
})
