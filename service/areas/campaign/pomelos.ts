/*
 * Runs the sale of pomelos: groups with a target weight, the stock, and the ranking of stars.
 * `kept` holds the groups and the weight on offer; everything else is calculated from `purchases`
 * on request. `check` guards stock and group status when an order is built and again when it is
 * paid, since unpaid orders reserve nothing. A group's status comes from `lastNeeded`, which
 * replays its payments in order, and then from its end time.
 */
import {
  DONE,
  FAILED,
  OPEN,
  portionsLeft,
  type FarmGoods,
  type FarmGroup,
  type FarmPurchase,
  type FarmStar,
  type GroupDetail,
} from '@/areas/campaign/farmRecord'
import { KIND } from '@/areas/order/orderRecord'
import { dateStr, HOUR } from '@/libs/core/dates'
import { area, number, page, refuse, timeOf } from '../../core/area'
import { seconds } from '../../core/clock'
import { publicProfile, nextId, records } from '../../core/db'
import { unchangeable, onCorrectedForm } from '../../core/once'
import { buildOrder, onOrders, type Order } from '../order/orders'
import { findStars, joinedBy, starOf } from '../star/stars'
import {
  goodsidOf,
  pomelos,
  portionsOf,
  purchaseOf,
  purchases,
  sumWeight,
  weightOf,
} from './pomeloSales'
import { samplePomelos } from './samplePomelos'

/**
 * Fans buy pomelos for a star, alone or in a group that adopts trees. Stock, rankings and the status of groups are
 * derived from the paid orders.
 */

/** Weight that has to be bought for one tree. */
export const TREE_WEIGHT = 50
/**
 * The limit applies to one launch and includes 50 itself; 51 is refused.
 */
const MOST_TREES = 50
const TERM = 48 * HOUR

/**
 * Sales, end and status are deliberately not fields here, because they follow from the orders,
 * `tree` and `start`.
 */
export interface StoredGroup {
  id: number
  userid: number
  starid: number
  tree: number
  start: number
}

const kept = records(samplePomelos)

/* Groups. */

const groupOf = (id: unknown) =>
  kept.groups.find((group) => group.id === number(id)) ?? refuse('该拼团不存在')

const targetOf = ({ tree }: StoredGroup) => tree * TREE_WEIGHT
const endOf = ({ start }: StoredGroup) => start + TERM

/** Returns the order that completed the group's weight. */
function lastNeeded(group: StoredGroup): Order | undefined {
  // `purchases` sorts by `stime`, newest first, but the order of payment decides who completed the
  // group. The payment times are compared as text.
  const inTurn = purchases({ refid: group.id }).sort((one, other) =>
    one.paytime.localeCompare(other.paytime),
  )
  let weight = 0
  // Adds up the weight until the target is reached. For one tree the target is 50: payments of 20
  // and then 30 return the second order, and 20 alone returns undefined.
  return inTurn.find((order) => (weight += weightOf(order)) >= targetOf(group))
}

function statusOf(group: StoredGroup) {
  // This must come before the time check, so that a completed group stays done after its term. If
  // a refund takes it below its target, it is open or failed again.
  if (lastNeeded(group)) return DONE
  return endOf(group) > seconds() ? OPEN : FAILED
}

/** Refuses an order if the group has ended or too few pomelos are left. */
function check(goodsid: number, nums: number, group?: StoredGroup) {
  // `left` counts paid orders alone. An order for the last 12 portions can therefore still be
  // paid, while a second one, built earlier but paid later, is refused.
  if (nums > left(goodsid)) refuse('商品库存不足')
  if (group && statusOf(group) !== OPEN) refuse('团购已结束')
}

// Stock and group may change between building and paying, so the same check runs again here. A
// `refid` of 0 means there is no group to check.
onOrders(KIND.POMELOS, {
  requirePayable: (order) =>
    check(goodsidOf(order), portionsOf(order), order.refid ? groupOf(order.refid) : undefined),
})

const person = (userid: number) => {
  const { nick, avatar } = publicProfile(userid)
  return { nick, avatar }
}

const starName = (starid: number) => {
  const { star, avatar } = starOf(starid)
  return { star, avatar }
}

const toGroup = (group: StoredGroup): FarmGroup => ({
  id: group.id,
  status: statusOf(group),
  star: starName(group.starid),
  user: person(group.userid),
  weight: targetOf(group),
  sales: sumWeight(purchases({ refid: group.id })),
  expire: endOf(group),
})

const toPurchase = (order: Order): FarmPurchase => ({
  id: order.id,
  user: person(order.userid),
  weight: weightOf(order),
  addtime: order.stime,
})

function toDetail(group: StoredGroup): GroupDetail {
  const { id, starid, tree, start, userid } = group
  // Drops `user` and `sales` from the row, since the detail gives the sponsor and the list of
  // purchases instead.
  const { user: _, sales: __, ...row } = toGroup(group)
  const last = lastNeeded(group)
  // `stime` is the payment time of the order that reached the target, and 0 until then.
  return {
    ...row,
    starid,
    tree,
    sn: `${dateStr(start, 'Ymd')}${id}`,
    sponsor: person(userid),
    stime: last ? timeOf(last.paytime) : 0,
    users: purchases({ refid: id }).map(toPurchase),
  }
}

/* Goods and stars. */

export const goodsOnSale = (): FarmGoods[] =>
  pomelos.map((goods) => ({
    ...goods,
    ttlweight: kept.offered[goods.goodsid]!,
    saleweight: sumWeight(purchases().filter((order) => goodsidOf(order) === goods.goodsid)),
  }))

/**
 * Unknown goods count as 0 left, so ordering them is refused as out of stock.
 */
const left = (id: number) => {
  const goods = goodsOnSale().find(({ goodsid }) => goodsid === id)
  return goods ? portionsLeft(goods) : 0
}

/**
 * Trees count for completed groups only, but the weight includes every paid purchase for the star,
 * also those in open or failed groups and those made alone.
 */
const toStar = (starid: number): FarmStar => ({
  starid,
  ...starName(starid),
  tree: kept.groups
    .filter((group) => group.starid === starid && statusOf(group) === DONE)
    .reduce((sum, { tree }) => sum + tree, 0),
  weight: sumWeight(purchases({ starid })),
})

/**
 * Stars without sales are left out of the ranking.
 */
const ranking = () =>
  findStars()
    .map(({ id }) => toStar(id))
    .filter(({ weight }) => weight)
    .sort((one, other) => other.weight - one.weight)

/** Returns the star's id. Refuses a star whose community the user hasn't joined. */
function ownStar(userid: number, starid: unknown): number {
  // Looks among the user's own stars, so an unknown star id gets the same refusal as one that
  // wasn't joined.
  const own = joinedBy(userid).find((star) => star.starid === number(starid))
  return own?.starid ?? refuse('请先加入明星社区')
}

/** Returns a whole number, or 0 for anything else. */
export const whole = (value: unknown) => (Number.isInteger(number(value)) ? number(value) : 0)

onCorrectedForm({ '/activity/helpFarmers/dotuan': unchangeable })

area({
  '/activity/helpFarmers/stars': () => ({ stars: ranking() }),

  '/activity/helpFarmers/star': ({ body }) => {
    const star = toStar(starOf(body.starid).id)
    const ahead = ranking().filter(({ weight }) => weight > star.weight)
    // The rank is one more than the number of stars with a greater weight, so equal stars share
    // it: weights of 80, 50 and 50 rank 1, 2 and 2. A star without sales gets 0.
    return { star: { ...star, rank: star.weight && ahead.length + 1 } }
  },

  '/activity/helpFarmers/starUser': ({ body }) => {
    // `refid` 0 selects the purchases made outside any group.
    const loose = purchases({ starid: number(body.starid), refid: 0 })
    return { list: page(loose, body).map(toPurchase) }
  },

  '/activity/helpFarmers/tuanList': ({ body }) => {
    const groups = kept.groups.filter(({ starid }) => starid === number(body.starid))
    return { list: page(groups, body).map(toGroup) }
  },

  '/activity/helpFarmers/mineTuans': ({ me }) => ({
    list: kept.groups.filter(({ userid }) => userid === me.id).map(toGroup),
  }),

  '/activity/helpFarmers/tuanDetail': ({ body }) => ({ datas: toDetail(groupOf(body.tuanid)) }),

  '/activity/helpFarmers/dotuan': ({ me, body }) => {
    // A fraction such as 1.5 becomes 0 here and is caught by the next line.
    const tree = whole(body.tree)
    if (tree < 1) refuse('请填写柚子树数量')
    if (tree > MOST_TREES) refuse(`一次最多认领${MOST_TREES}棵柚子树`)
    const starid = ownStar(me.id, body.starid)
    const id = nextId('farmGroup')
    // Added at the front, so the lists show the newest group first. The 48 hours start now.
    kept.groups.unshift({ id, userid: me.id, starid, tree, start: seconds() })
    return { id }
  },

  '/activity/helpFarmers/build': (call) => {
    const { me, body } = call
    const [goodsid, nums] = [number(body.goodsid), whole(body.nsize)]
    if (nums < 1) refuse('请填写购买数量')
    // 0 or a missing id means a purchase without a group, while any other id must belong to an
    // existing group.
    const group = number(body.tuanid) ? groupOf(body.tuanid) : undefined
    check(goodsid, nums, group)
    // Within a group its star always applies, and the buyer needn't have joined that community. A
    // purchase alone requires membership.
    const starid = group?.starid ?? ownStar(me.id, body.starid)
    return buildOrder(call, purchaseOf(goodsid, nums, { starid, refid: group?.id ?? 0 }))
  },
})
