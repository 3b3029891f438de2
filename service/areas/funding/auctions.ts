import type { Standings } from '@/areas/funding/auctionSrv'
import { bidderObstacle } from '@/areas/funding/auctionTerms'
import { AUCTION, ONLINE } from '@/areas/funding/projectRecord'
import { KIND, LOST, REFUNDED, WON } from '@/areas/order/orderRecord'
import type { BidTerms } from '@/components/auctions/bids'
import { addMoney } from '@/libs/core/money'
import { area, moneyOf, number, refuse, rowsOf, timeOf } from '../../core/area'
import { onClockTick, seconds } from '../../core/clock'
import { records } from '../../core/db'
import { endOrder, findOrder, onOrders, sendTo } from '../order/orders'
import { addressText } from '../user/addresses'
import { sendNotice } from '../user/notices'
import { flag, goodsRow, onLaunch } from './launching'
import {
  funding,
  hasEnded,
  isLauncher,
  joinsOf,
  projectFor,
  projectOf,
  supporterKey,
  supportersOf,
  type StoredProject,
} from './projects'
import { onSupport, openProject, supportLine, supportOrder } from './support'

/**
 * Auctions are projects whose `amount` is the starting price. They have one item: its price is the bid increment, and
 * its stock is the number of winners.
 */

/** A payment within this time (s) before the end extends the auction by the same time. */
const OVERTIME = 300

/** Name of the first line in a user's first bid. */
const START = '起拍价'

const itemOf = ({ goods }: StoredProject) => goods[0]!

/* Launching. */

const MOST_WINNERS = 20

/** Refuses new terms that are worse for the bidders, and returns the end of the auction. */
function keepTerms(before: StoredProject, winners: number, sent: unknown): number {
  const expire = timeOf(sent)
  // The end without extensions, because the form may have been opened before them.
  const agreed = before.expire - (before.ltimes ?? 0) * OVERTIME
  const obstacle = bidderObstacle(
    { winners, expire },
    { winners: itemOf(before).quantity, expire: agreed },
  )
  return obstacle ? refuse(obstacle.error) : Math.max(expire, before.expire)
}

onLaunch(AUCTION, ({ body }, before) => {
  const [sent = {}] = rowsOf(body.goods)
  const hasBids = !!before && joinsOf(before).length > 0
  // The number of winners doesn't depend on the number of bids.
  const item = goodsRow(sent, before?.goods[0], hasBids ? 1 : 0)
  if (item.quantity > MOST_WINNERS) refuse(`中标人数应在1,${MOST_WINNERS}之间`)
  const terms = {
    amount: moneyOf(body.amount, '商品价格'),
    isaddress: flag(body.isaddress),
    isrefunds: flag(body.isrefunds),
  }
  const { price } = before?.status === ONLINE ? itemOf(before) : item
  return {
    ...(before?.status !== ONLINE && terms),
    bmtype: flag(body.bmtype),
    goods: [{ ...item, price }],
    ...(hasBids && { expire: keepTerms(before, item.quantity, body.expire) }),
  }
})

/* Bidding. */

const results = records(() => ({
  /** Final standings by project id. They are stored because losing bidders may get a refund afterwards. */
  final: new Map<number, Standings>(),
}))

const standingsOf = (project: StoredProject): Standings => ({
  stats: joinsOf(project).length,
  list: supportersOf(project).map(({ userid, avatar, money }) => ({
    userid,
    avatar,
    amount: money,
  })),
})

/** Returns the winners. There are none before the end. */
export const winnersOf = (project: StoredProject): number[] =>
  (results.final.get(project.id)?.list ?? [])
    .slice(0, itemOf(project).quantity)
    .map(({ userid }) => userid)

/** Losing bidders get no parcel, even if their money isn't refunded. */
onOrders(KIND.FUNDING, {
  shown: ({ refid, userid }) =>
    results.final.has(refid)
      ? { isaward: winnersOf(projectOf(refid)).includes(userid) ? WON : LOST }
      : {},
})

/**
 * Returns what a user has paid, and the amount that their next payment must exceed to win. Members of the launching
 * station can't bid, unless they had already bid when they were made members.
 */
function termsFor(project: StoredProject, userid: number): Required<BidTerms> {
  const bidders = supportersOf(project)
  const paiedAmount = bidders.find((row) => row.userid === userid)?.money ?? 0
  if (!paiedAmount && isLauncher(userid, project)) refuse('应援站成员不能参与本站的竞拍')
  const last = bidders[itemOf(project).quantity - 1]?.money ?? 0
  return { amount: Math.max(addMoney(last, -paiedAmount), 0), paiedAmount }
}

area({
  '/idols/auction/stats': (call) => {
    const project = projectFor(call)
    return { datas: results.final.get(project.id) ?? standingsOf(project) }
  },

  '/idols/auction/minprice': (call) => termsFor(openProject(call, AUCTION), call.me.id),

  '/idols/auction/build': (call) => {
    const { me, body } = call
    const project = openProject(call, AUCTION)
    const item = itemOf(project)
    const steps = number(body.nums)
    if (!Number.isSafeInteger(steps) || steps < 0) refuse('追加出价不正确')
    const { paiedAmount } = termsFor(project, me.id)
    const start = { ...supportLine(item, 1), name: START, amount: project.amount }
    const hasStart = !paiedAmount && project.amount > 0
    const items = [...(hasStart ? [start] : []), ...(steps ? [supportLine(item, steps)] : [])]
    return supportOrder(call, project, items, false)
  },
})

onSupport(AUCTION, {
  check(project, userid, lines) {
    const { amount: least, paiedAmount } = termsFor(project, userid)
    const isFirst = lines.some(({ name }) => name === START)
    if (isFirst && paiedAmount) refuse('您已出价，请重新追加')
    if (addMoney(...lines.map(({ amount }) => amount)) <= least) {
      refuse(`当前出价不能少于${least}元`)
    }
  },
  moved: (order, to) => sendTo(order, addressText(to)),
  paid(order, project) {
    sendTo(order, order.attchs)
    if (project.bmtype || project.expire - seconds() > OVERTIME) return
    project.expire += OVERTIME
    project.ltimes = (project.ltimes ?? 0) + 1
  },
})

/* The end. */

/** Stores the result and notifies the bidders. The losing ones get a refund if the launcher has promised it. */
function finish(project: StoredProject) {
  const { id, title, isrefunds } = project
  const final = standingsOf(project)
  results.final.set(id, final)
  const winners = winnersOf(project)
  const link = `/pages/idols/detail?id=${id}`
  // Fans without an account can't be notified.
  for (const { userid } of final.list.filter((row) => row.userid)) {
    if (winners.includes(userid)) {
      sendNotice(userid, '竞拍成功', `您在「${title}」中标`, link)
    } else if (!isrefunds) {
      // The notice of a refund already contains the result.
      sendNotice(userid, '竞拍结束', `您在「${title}」未中标`, link)
    }
  }
  if (!isrefunds) return
  const kept = supportersOf(project).slice(0, itemOf(project).quantity).map(supporterKey)
  for (const join of joinsOf(project)) {
    if (kept.includes(supporterKey(join))) continue
    const order = findOrder(join.orderid)
    if (order) endOrder(order, REFUNDED, '竞拍结束，您未中标')
    else funding.joins.splice(funding.joins.indexOf(join), 1)
  }
}

onClockTick(() =>
  funding.projects
    .filter(({ ostype, status }) => ostype === AUCTION && status === ONLINE)
    .filter((project) => hasEnded(project) && !results.final.has(project.id))
    .forEach(finish),
)
