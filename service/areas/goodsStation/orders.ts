import {
  FREIGHT,
  NOT_NOTIFIED,
  notifyObstacle,
  SHIPPING,
  STORAGE,
  takesFreight,
  titleOf,
  NOTIFIED,
  type Shipment,
  type StationItem,
  type StationOrder,
} from '@/areas/goodsStation/siteRecord'
import { KIND, PAID, REFUNDED, type OrderLine } from '@/areas/order/orderRecord'
import { kmallType } from '@/libs/constants'
import { addMoney, priceText, toCents } from '@/libs/core/money'
import { USAGE } from '@/state/squareRecord'
import { area, moneyOf, number, page, refuse, text, typedText, type Call } from '../../core/area'
import { atMost, readable } from '../../core/bodies'
import { seconds } from '../../core/clock'
import { isRemote } from '../../core/config'
import { art, db, nextId, records, userOf } from '../../core/db'
import { onCorrectedForm } from '../../core/once'
import { addDesk } from '../../core/operator'
import { pages } from '../../core/pages'
import { notifyUsers, NOTICES } from '../order/news'
import {
  buildOrder,
  changeOrder,
  endOrder,
  findOrder,
  findOrders,
  ordersOfKind,
  onOrders,
  notify,
  type Order,
} from '../order/orders'
import { sampleStationOrders } from './samples'

/** Orders of the warehouse: what customers paid for, their instructions, and the parcels sent. */

export interface StoredStationOrder extends StationOrder {
  userid: number
  parcels: Shipment[]
}

const kept = records(() => ({ orders: sampleStationOrders() }))

function ownStationOrder({ me, body }: Pick<Call, 'me' | 'body'>): StoredStationOrder {
  const order = kept.orders.find((row) => row.orderid === number(body.orderid))
  return order?.userid === me.id ? order : refuse('订单不存在')
}

/** Returns the customer's order if it can still be changed: until they notify the warehouse that it is complete. */
function openStationOrder(call: Pick<Call, 'me' | 'body'>): StoredStationOrder {
  const order = ownStationOrder(call)
  if (order.lstatus !== 1) refuse('订单已退款,无法操作.')
  return order.ostatus === NOT_NOTIFIED ? order : refuse('已发出通知，无法修改信息')
}

/** Finds the line of a custom order with exactly this freight. */
const lineWithFee = (order: Order, amount: number) =>
  order.items.find(({ attchs }) => attchs?.shipfee && toCents(attchs.shipfee) === toCents(amount))

/** Finds the custom order to pay freight for. The amount must match the quote of customer service. */
function customOrder(isWanted: (order: Order) => boolean, amount: number): Order {
  const [order] = findOrders(isWanted)
  if (order?.optype !== KIND.CUSTOM || !takesFreight(order)) return refuse('关联订单不存在')
  return lineWithFee(order, amount) ? order : refuse('运费与客服确认的金额不一致')
}

onOrders(KIND.STATION, {
  requirePayable({ note, items }) {
    if (note?.custom) customOrder(({ id }) => id === note.custom, items[0]!.amount)
  },
  paid(payment) {
    const { id, ordersn, userid, amount, discount, note } = payment
    const ostype = Number(note?.ostype)
    const order: StoredStationOrder = {
      orderid: id,
      ordersn,
      userid,
      ostype,
      amount,
      discount,
      addtime: seconds(),
      lstatus: 1,
      ostatus: NOT_NOTIFIED,
      remark: '',
      waybill: '',
      items: [],
      parcels: [],
    }
    if (ostype === FREIGHT) {
      const custom = findOrder(Number(note?.custom))!
      const fee = addMoney(amount, discount)
      const line = lineWithFee(custom, fee)
      changeOrder(custom, { shipfee: addMoney(custom.shipfee ?? 0, fee) })
      if (line) line.attchs!.shipfee = 0
      changeOrder(payment, { note: { ...note, line: line?.id } })
      const goods = custom.items.map(({ ads, name, nums, amount }) => ({ ads, name, nums, amount }))
      order.items = { ordersn: custom.ordersn, items: goods }
    }
    kept.orders.unshift(order)
  },
  refunded({ id, items, note }) {
    const order = kept.orders.find(({ orderid }) => orderid === id)
    if (order) order.lstatus = REFUNDED
    const custom = findOrder(Number(note?.custom))
    if (!custom) return
    // The refunded freight is due again.
    const fee = items[0]!.amount
    const line = custom.items.find((row) => row.id === note!.line)
    changeOrder(custom, { shipfee: addMoney(custom.shipfee ?? 0, -fee) })
    if (line) line.attchs!.shipfee = fee
  },
})

/** Refunds the freight of a custom order that ends before it is shipped. */
function refundFreight({ id, shipstatus }: Order) {
  const freight = ordersOfKind(KIND.STATION).filter(({ note }) => note?.custom === id)
  for (const order of shipstatus ? [] : freight) {
    if (order.status === PAID) endOrder(order, REFUNDED)
  }
}

/**
 * Customer service quotes the freight for the order's current address. After that, the order can't move to a remote
 * region.
 */
onOrders(KIND.CUSTOM, {
  freight({ shipfee, items }, { citykey }) {
    const isNamed = shipfee || items.some(({ attchs }) => attchs?.shipfee)
    return isNamed && isRemote(citykey) ? Infinity : 0
  },
  refunded: refundFreight,
  // The transfer for the order never arrived.
  closed: refundFreight,
})

onCorrectedForm({
  '/market/kmall/doitems': ({ oitem }) => ({ fields: { id: (oitem as StationItem).id } }),
})

area({
  '/market/kmall/build': (call) => {
    const { me, body } = call
    const ostype = number(body.ostype)
    const amount = moneyOf(body.amount)
    if (![SHIPPING, STORAGE, FREIGHT].includes(ostype)) refuse('服务不存在')
    if (!amount) refuse('请填写金额')
    const name = titleOf(ostype)
    const isOwn = (row: Order) => row.ordersn === text(body.ordersn) && row.userid === me.id
    const custom = ostype === FREIGHT ? customOrder(isOwn, amount) : undefined
    const fee = { itemid: ostype, name, ads: art('package'), nums: 1, amount }
    return buildOrder(call, {
      optype: KIND.STATION,
      usage: USAGE.STATION,
      title: name,
      items: [fee],
      unlisted: true,
      note: { ostype, nsize: number(body.nsize), custom: custom?.id },
    })
  },

  '/market/kmall/orders': ({ me, body }) => {
    const mine = kept.orders.filter(({ userid }) => userid === me.id)
    const list = page(mine, body).map(({ userid: _, parcels: __, ...order }) => order)
    return { list }
  },

  '/market/kmall/doitems': (call) => {
    const { body } = call
    const order = openStationOrder(call)
    const items = order.items as StationItem[]
    const remark = typedText(body.remark, 200, '备注信息')
    if (order.ostype === FREIGHT) refuse('该订单无需物品')
    if (!remark) refuse('备注信息必须填写，请您补充')
    const logistics = {
      express: text(body.express),
      expressco: text(body.expressco),
      trackno: typedText(body.trackno, 40, '快递运单'),
    }
    const fields = { goods: typedText(body.goods, 50, '代发物品'), remark, logistics }
    const known = items.find(({ id }) => id === number(body.id))
    if (number(body.id) && !known) refuse('物品不存在')
    const item = known ?? { id: nextId('stationItem'), ...fields }
    if (known) Object.assign(known, fields)
    else items.push(item)
    return { oitem: { ...item, logistics: JSON.stringify(logistics) } }
  },

  '/market/kmall/remark': (call) => {
    const remark = typedText(call.body.remark)
    if (!remark) refuse('请填写装备要求')
    openStationOrder(call).remark = remark
  },

  '/market/kmall/notify': (call) => {
    const order = openStationOrder(call)
    const obstacle = notifyObstacle(order)
    if (obstacle) refuse(obstacle)
    order.ostatus = NOTIFIED
  },

  '/market/kmall/logistics': (call) => {
    const words = text(call.body.query).trim()
    const found = ownStationOrder(call).parcels.filter((parcel) =>
      [parcel.realname, parcel.phone, parcel.shipno].some((part) => part.includes(words)),
    )
    return { list: page(found, call.body) }
  },
})

const LISTS = /\.(xlsx?|csv)$/i
const LARGEST = 10 * 1024 * 1024

/**
 * Receives the list of recipients. It contains names and addresses, so only the owner gets its path, which can't be
 * guessed.
 */
pages.post('/market/kmall/upfile', atMost(LARGEST), async ({ req, json }) => {
  const me = userOf(req.header('SIGNATURE') ?? '')
  const form = await readable(() => req.parseBody())
  const file = form.Upship
  try {
    if (!me) return json({ code: 99999, msg: '登录已失效,请重新登录' })
    const order = openStationOrder({ me, body: { orderid: req.query('orderid') } })
    if (!(file instanceof File) || !LISTS.test(file.name)) refuse('请上传表格文件')
    const ending = LISTS.exec(file.name)![1]!.toLowerCase()
    const path = `/upfile/waybill/${crypto.randomUUID()}.${ending}`
    const bytes = new Uint8Array(await file.arrayBuffer())
    db.files.set(path, { type: 'application/octet-stream', bytes })
    order.waybill = path
    return json({ code: 0 })
  } catch (error) {
    return json({ code: 400, msg: (error as { msg?: string }).msg ?? '文件上传失败' })
  }
})

const people = [
  ['陈晓雨', '上海市浦东新区锦绣路 1001 弄 8 号'],
  ['李一诺', '浙江省杭州市余杭区文一西路 969 号'],
  ['王梓涵', '四川省成都市锦江区春熙路 12 号'],
] as const

/** Sends a parcel to everybody on the list. Three sample recipients stand in for them. */
function send(order: StoredStationOrder) {
  order.parcels = people.map(([realname, address], index) => ({
    realname,
    address,
    phone: `1390000000${index + 1}`,
    shipname: '顺丰速运',
    shipno: `SF${order.orderid}${index + 1}`,
  }))
}

function complete(order: StoredStationOrder) {
  const { userid, ostype } = order
  order.ostatus = NOTIFIED + 1
  if (ostype === SHIPPING) send(order)
  const about = { order: `「${titleOf(ostype)}」`, page: '/pages/mine/kmall' }
  notifyUsers(NOTICES.warehouseDone.buyer, [userid], about)
}

const acts: Record<string, (order: StoredStationOrder) => void> = {
  完成: complete,
  退款: ({ orderid }) => endOrder(findOrder(orderid)!, REFUNDED),
}

addDesk('warehouse', {
  title: 'Kiv货站',
  rows: () =>
    kept.orders.map(({ orderid, ostype, amount, ostatus, lstatus }) => ({
      id: orderid,
      text: `${kmallType[ostype]!.name} ¥${amount} · ${lstatus !== 1 ? '已退款' : ['待通知', '已通知', '已完成'][ostatus]}`,
      actions:
        lstatus !== 1
          ? []
          : [
              ...(ostatus === NOTIFIED ? ['完成'] : []),
              // Sample orders have no payment here that could be refunded.
              ...(findOrder(orderid) ? ['退款'] : []),
            ],
    })),
  actions: Object.fromEntries(
    Object.entries(acts).map(([name, work]) => [
      name,
      ({ id }: Record<string, string>) => {
        const order = kept.orders.find(({ orderid }) => orderid === Number(id))
        if (order) work(order)
      },
    ]),
  ),
})

/** Customer service quotes the freight of custom orders. */
addDesk('freight', {
  title: '定制周边运费',
  rows: () =>
    ordersOfKind(KIND.CUSTOM)
      .filter((order) => takesFreight(order) && !order.issegs)
      .flatMap(({ items }) => items)
      .filter(({ attchs }) => attchs)
      .map(({ id, name, attchs }) => ({
        id: id!,
        text: `${name} · ${attchs!.shipfee ? `待付 ¥${attchs!.shipfee}` : '未定'}`,
        actions: ['定运费'],
      })),
  actions: {
    定运费: ({ id, fee }) => {
      const isWanted = (row: OrderLine) => row.id === Number(id)
      const order = ordersOfKind(KIND.CUSTOM).find(({ items }) => items.some(isWanted))
      const needs = order?.items.find(isWanted)?.attchs
      if (!order || !needs) return
      needs.shipfee = Number(fee) || 12
      notify(order, 'freightDue', priceText(needs.shipfee))
    },
  },
})
