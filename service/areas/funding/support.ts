import { guaranteeOf, postageOf } from '@/areas/funding/checkoutSum'
import { BATTLE, GOODS, ONLINE, type ProjectKind } from '@/areas/funding/projectRecord'
import { CLOSED, KIND, UNPAID, type OrderLine } from '@/areas/order/orderRecord'
import { addMoney, timesMoney } from '@/libs/core/money'
import { area, number, refuse, type Body, type Call } from '../../core/area'
import { seconds } from '../../core/clock'
import { isRemote } from '../../core/config'
import { nextId } from '../../core/db'
import { checkPieces, isAllowed, remarksOf, wantedPieces } from '../order/basket'
import {
  buildOrder,
  changeOrder,
  endOrder,
  findOrders,
  onOrders,
  type Order,
} from '../order/orders'
import { stationWith } from '../station/stations'
import { ownAddress } from '../user/addresses'
import {
  donationOf,
  funding,
  projectFor,
  projectOf,
  SAFE_RATIO,
  soldOf,
  storeOf,
  type StoredGoods,
  type StoredProject,
} from './projects'
import { toJoin } from './samples'

/** Orders of funding projects: what they cost, and what follows when they are paid or refunded. */

/** Where its supporter finds an order. */
export const orderLink = ({ id, issegs }: Order) => `/pages/idols/order?id=${id}&issegs=${issegs}`

type Effect = (order: Order, project: StoredProject) => void
const effects = new Map<ProjectKind, Effect>()

/** What else happens when a project of a kind is supported: an auction is extended, … */
export const onSupported = (kind: ProjectKind, effect: Effect) => void effects.set(kind, effect)

/** Who pays for two orders has no more than one person may: the second one can't be paid. */
function closeSurplus({ userid, refid }: Order, project: StoredProject) {
  const bought = soldOf(project, userid)
  const isSurplus = ({ items }: Order) =>
    items.some(({ itemid, nums }) => {
      const goods = project.goods.find(({ id }) => id === itemid)
      return goods && !isAllowed(goods, nums, bought[itemid])
    })
  const own = findOrders((order) => order.userid === userid && order.optype === KIND.FUNDING)
  for (const order of own) {
    const isWaiting = order.refid === refid && order.status === UNPAID && !order.unlisted
    if (isWaiting && isSurplus(order)) endOrder(order, CLOSED)
  }
}

onOrders(KIND.FUNDING, {
  about: ({ unlisted }) => !unlisted,
  paid(order) {
    const project = projectOf(order.refid)
    funding.joins.push(toJoin(order))
    closeSurplus(order, project)
    effects.get(project.ostype)?.(order, project)
  },
  refunded({ id }) {
    funding.joins = funding.joins.filter(({ orderid }) => orderid !== id)
  },
  moved({ refid }) {
    if (!projectOf(refid).chaddress) refuse('应援站已关闭修改收货地址')
  },
})

/** The project of a call, of one of these kinds, that can be supported now. */
export function openProject(call: Call, ...kinds: ProjectKind[]): StoredProject {
  const project = projectFor(call)
  if (project.status !== ONLINE || !kinds.includes(project.ostype)) refuse('活动不存在')
  if (project.start > seconds()) refuse('应援活动还未开始')
  if (project.expire <= seconds()) refuse('应援活动已结束')
  return project
}

/** Builds the order of a support: where it goes, what it says, and what comes on top of its lines. */
export function supportOrder(
  call: Call,
  project: StoredProject,
  items: OrderLine[],
  hasPostage = true,
) {
  const { me, body } = call
  const address = project.isaddress ? ownAddress(me, ((body.address ?? {}) as Body).id) : undefined
  const postage = hasPostage ? postageOf(project, isRemote(address?.citykey)) : 0
  const price = addMoney(postage, ...items.map(({ amount }) => amount))
  const terms = { saferatio: SAFE_RATIO, reserve: project.reserve }
  return buildOrder(call, {
    optype: KIND.FUNDING,
    title: project.title,
    items,
    postage,
    premoney: number(body.security) ? guaranteeOf(terms, price) : 0,
    refid: project.id,
    // What a splash day costs is never paid back, and an auction pays back by itself.
    isrefunds: [GOODS, BATTLE].includes(project.ostype) && !project.reserve ? 1 : 0,
    starid: stationWith(project.sid).starid,
    remarks: project.isremark ? remarksOf(project.remarks, body.remarks) : [],
    address,
  })
}

export const supportLine = ({ id, name, icon, price }: StoredGoods, nums: number): OrderLine => ({
  id: nextId('orderLine'),
  itemid: id,
  name,
  ads: icon,
  nums,
  amount: timesMoney(price, nums),
})

/** What was chosen of the goods, within stock and limits. */
function chosenLines(project: StoredProject, userid: number, sent: unknown): OrderLine[] {
  const sold = soldOf(project)
  const bought = soldOf(project, userid)
  return [...wantedPieces(sent)].map(([id, nums]) => {
    const goods = project.goods.find((row) => row.id === id) ?? refuse('商品已下架')
    checkPieces(goods, nums, { store: storeOf(goods, sold[id]), bought: bought[id] })
    return supportLine(goods, nums)
  })
}

area({
  '/idols/join/build': (call) => {
    const project = openProject(call, GOODS, BATTLE)
    const items = chosenLines(project, call.me.id, call.body.items)
    const sum = addMoney(donationOf(project), ...items.map(({ amount }) => amount))
    if (!project.issurpass && project.amount > 0 && sum > project.amount) {
      refuse('该活动累计金额不能超过目标数')
    }
    return supportOrder(call, project, items)
  },
})

/** The texts that an order of virtual goods delivers: the same for all, or a line for each piece. */
function deal(order: Order, { goods }: StoredProject) {
  const virtualTxts = order.items.flatMap(({ itemid, nums }) => {
    const row = goods.find(({ id }) => id === itemid)
    if (!row?.isvirtual) return []
    if (row.isonlyone) return row.data
    const codes = row.data.split('\n').slice(row.dealt, row.dealt + nums)
    row.dealt += codes.length
    // Two may have paid for the last piece.
    return codes.length < nums ? [...codes, '激活码已发完,请联系应援站补发或退款'] : codes
  })
  changeOrder(order, { virtualTxts })
}

for (const kind of [GOODS, BATTLE] as const) onSupported(kind, deal)
