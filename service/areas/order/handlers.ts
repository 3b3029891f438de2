import { CLOSED, IN_REVIEW, PAID, REFUNDED, REFUNDING, UNPAID } from '@/areas/order/orderRecord'
import { orderType, OrderStatus } from '@/libs/constants'
import { area, number, page, refuse, text } from '../../core/area'
import { art, db } from '../../core/db'
import { addDesk } from '../../core/operator'
import { creditCoins } from '../user/wallet'
import {
  asShown,
  buildOrder,
  deleteOrder,
  endOrder,
  onPaid,
  orders,
  ownOrder,
  payAgain,
  payByTransfer,
  settle,
  type Order,
} from './orders'

/** Packages of coins: price, coins, and the part that comes on top. */
const packages = [
  { money: 1, coin: 10, ratio: 0 },
  { money: 6, coin: 60, ratio: 0 },
  { money: 10, coin: 100, ratio: 0.1 },
  { money: 30, coin: 300, ratio: 0.1 },
  { money: 98, coin: 980, ratio: 0.15 },
  { money: 198, coin: 1980, ratio: 0.2 },
]

const COINS = 15
onPaid(COINS, ({ userid, note }) => creditCoins(userid, Number(note?.coins ?? 0), 'Kiv币充值'))

/** The rows that an order list asks for: by kind, status and words, recent or archived. */
function matching({ optype, status, query, issegs }: Record<string, unknown>) {
  const kinds = text(optype).split(',').map(Number).filter(Boolean)
  const words = text(query).trim()
  const wanted = status === undefined || text(status) === '' ? -1 : number(status)
  return (order: Order) =>
    order.issegs === (number(issegs) ? 1 : 0) &&
    (!kinds.length || kinds.includes(order.optype)) &&
    (wanted === -1 || order.status === wanted) &&
    (!words || order.ordersn.includes(words) || order.title.includes(words))
}

area({
  '/user/order': ({ me, body }) => {
    const mine = orders.table.filter((row) => row.userid === me.id)
    return { list: page(mine.filter(matching(body)), body).map(asShown) }
  },

  '/user/order/myorder': (call) => ({ order: asShown(ownOrder(call)) }),

  '/user/order/detail': ({ me, body }) => {
    const found = orders.table.find(
      ({ ordersn, userid }) => ordersn === text(body.s) && userid === me.id,
    )
    return { order: asShown(found ?? refuse('订单不存在')) }
  },

  '/user/order/delete': deleteOrder,
  '/user/order/etfpay': payByTransfer,
  '/paycenter/conpay': payAgain,

  '/payment/config': () => ({ goods: packages }),

  '/payment/build': (call) => {
    const { goodsid, nsize } = call.body
    const goods = packages[number(goodsid)] ?? refuse('没有这个充值套餐')
    const nums = number(nsize)
    if (!Number.isInteger(nums) || nums < 1 || nums > 99) refuse('数量不正确')
    const name = `${goods.coin} Kiv币`
    const ads = art('coin')
    return buildOrder(call, {
      optype: COINS,
      title: 'Kiv币充值',
      items: [{ itemid: number(goodsid), name, ads, nums, amount: goods.money * nums }],
      note: { coins: Math.round(goods.coin * (1 + goods.ratio)) * nums },
    })
  },

  '/recomend': ({ body }) => ({
    list: [
      { ads: art('sunflower', '640x426'), title: '生日应援季', link: '/pages/idols/list' },
      { ads: art('teddy-bear', '640x426'), title: '闲置周边集市', link: '/pages/market/index' },
      {
        ads: art('yellow-heart', '640x426'),
        title: '以他之名做公益',
        link: '/pages/benefit/index',
      },
      { ads: art('wrapped-gift', '640x426'), title: 'Kiv币广场', link: '/pages/index/plaza/index' },
    ].slice(number(body.optype) === COINS ? 1 : 0),
  }),
})

const buyer = ({ userid }: Order) => db.users.find(({ id }) => id === userid)?.nickname ?? ''

const end = (status: typeof CLOSED | typeof REFUNDED) => (order: Order) => endOrder(order, status)

/** What staff decide about an order, by the state in which it waits. */
const decisions: Record<number, Record<string, (order: Order) => void>> = {
  [UNPAID]: { 到账: settle, 关闭: end(CLOSED) },
  [PAID]: { 申请退款: (order) => void (order.status = REFUNDING) },
  [REFUNDING]: {
    同意退款: end(REFUNDED),
    拒绝退款: (order) => void (order.status = PAID),
  },
  [IN_REVIEW]: { 通过: settle, 退回: (order) => void (order.status = UNPAID) },
}

/** A refund with a ticket is decided there. */
const actionsOf = ({ status, eventid }: Order) =>
  status === REFUNDING && eventid ? [] : Object.keys(decisions[status] ?? {})

const decide = (action: string) => [
  action,
  ({ id }: Record<string, string>) => {
    const found = orders.table.find((row) => row.id === Number(id))
    if (found) decisions[found.status]?.[action]?.(found)
  },
]

addDesk('orders', {
  title: '订单',
  rows: () =>
    orders.table
      .filter(({ issegs }) => !issegs)
      .slice(0, 30)
      .map((row) => ({
        id: row.id,
        text: `${buyer(row)} · ${orderType[row.optype]?.name ?? ''} · ${row.title} ¥${row.amount} · ${OrderStatus[row.status]?.name}`,
        actions: actionsOf(row),
      })),
  actions: Object.fromEntries(Object.values(decisions).flatMap(Object.keys).map(decide)),
})
