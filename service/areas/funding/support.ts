import { guaranteeOf, postageOf } from '@/areas/funding/checkoutSum'
import { BATTLE, GOODS, ONLINE, type ProjectKind } from '@/areas/funding/projectRecord'
import { KIND, type OrderLine } from '@/areas/order/orderRecord'
import { addMoney, timesMoney } from '@/libs/core/money'
import type { Address } from '@/state/userRecord'
import { area, number, refuse, rowsOf, type Call } from '../../core/area'
import { seconds } from '../../core/clock'
import { isRemote } from '../../core/config'
import { nextId } from '../../core/db'
import { requireSameName, requireAvailable, remarksOf, wantedPieces } from '../order/basket'
import { buildOrder, changeOrder, onOrders, type Order } from '../order/orders'
import { stationById } from '../station/stations'
import { chosenAddress } from '../user/addresses'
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

/** Orders of funding projects: their price, and the effects of payments and refunds. */

interface Rules {
  /** Refuses lines that the supporter can't buy or can no longer buy. */
  check: (project: StoredProject, userid: number, lines: OrderLine[]) => void
  /** Additional effects of a payment, such as extending an auction. */
  paid?: (order: Order, project: StoredProject) => void
  /** The supporter has changed the address. */
  moved?: (order: Order, to: Address) => void
}
const rules = new Map<ProjectKind, Rules>()

/** Registers the rules of a kind of project. */
export const onSupport = (kind: ProjectKind, own: Rules) => void rules.set(kind, own)

onOrders(KIND.FUNDING, {
  about: ({ unlisted }) => !unlisted,
  requirePayable({ refid, userid, items }) {
    const project = projectOf(refid)
    requireOpen(project)
    rules.get(project.ostype)?.check(project, userid, items)
  },
  paid(order) {
    const project = projectOf(order.refid)
    funding.joins.push(toJoin(order))
    rules.get(project.ostype)?.paid?.(order, project)
  },
  refunded({ id }) {
    funding.joins = funding.joins.filter(({ orderid }) => orderid !== id)
  },
  freight: ({ refid }, { citykey }) => postageOf(projectOf(refid), isRemote(citykey)),
  moved(order, to) {
    const { chaddress, ostype } = projectOf(order.refid)
    if (!chaddress) refuse('应援站已关闭修改收货地址')
    rules.get(ostype)?.moved?.(order, to)
  },
})

/** Returns the project of a request, if it has one of these kinds and is open for support. */
export function openProject(call: Call, ...kinds: ProjectKind[]): StoredProject {
  const project = projectFor(call)
  if (!kinds.includes(project.ostype)) refuse('活动不存在')
  requireOpen(project)
  return project
}

function requireOpen(project: StoredProject) {
  if (project.status !== ONLINE) refuse('活动不存在')
  if (project.start > seconds()) refuse('应援活动还未开始')
  if (project.expire <= seconds()) refuse('应援活动已结束')
}

/** Creates the order of a supporter, with address, remarks, postage and guarantee. */
export function supportOrder(
  call: Call,
  project: StoredProject,
  items: OrderLine[],
  hasPostage = true,
) {
  const { me, body } = call
  for (const { id, name } of rowsOf(body.items))
    requireSameName(goodsOf(project, number(id)).name, name)
  rules.get(project.ostype)?.check(project, me.id, items)
  const address = project.isaddress ? chosenAddress(call) : undefined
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
    // Money for a splash day is never refunded, and auctions refund losing bids themselves.
    isrefunds: [GOODS, BATTLE].includes(project.ostype) && !project.reserve ? 1 : 0,
    starid: stationById(project.sid).starid,
    remarks: remarksOf(project.isremark ? project.remarks : [], body.remarks),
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

const goodsOf = ({ goods }: StoredProject, id: number) =>
  goods.find((row) => row.id === id) ?? refuse('商品已下架')

/** Checks the stock, the limit per user and the target amount. */
function check(project: StoredProject, userid: number, lines: OrderLine[]) {
  const sold = soldOf(project)
  const bought = soldOf(project, userid)
  for (const { itemid, nums, name } of lines) {
    const goods = goodsOf(project, itemid)
    requireSameName(goods.name, name)
    requireAvailable(goods, nums, { store: storeOf(goods, sold[itemid]), bought: bought[itemid] })
  }
  const sum = addMoney(donationOf(project), ...lines.map(({ amount }) => amount))
  if (!project.issurpass && project.amount > 0 && sum > project.amount) {
    refuse('该活动累计金额不能超过目标数')
  }
}

area({
  '/idols/join/build': (call) => {
    const project = openProject(call, GOODS, BATTLE)
    const items = [...wantedPieces(call.body.items)].map(([id, nums]) =>
      supportLine(goodsOf(project, id), nums),
    )
    return supportOrder(call, project, items)
  },
})

/** Delivers the texts of virtual goods: the same text for everybody, or one line per piece. */
function deal(order: Order, { goods }: StoredProject) {
  const virtualTxts = order.items.flatMap(({ itemid, nums }) => {
    const row = goods.find(({ id }) => id === itemid)
    if (!row?.isvirtual) return []
    if (row.isonlyone) return row.data
    const codes = row.data.split('\n').slice(row.dealt, row.dealt + nums)
    row.dealt += codes.length
    // Two supporters may have paid for the last piece.
    return codes.length < nums ? [...codes, '激活码已发完,请联系应援站补发或退款'] : codes
  })
  changeOrder(order, { virtualTxts })
}

for (const kind of [GOODS, BATTLE] as const) onSupport(kind, { check, paid: deal })
