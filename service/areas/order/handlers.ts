/*
 * Serves the buyer's order pages and the purchase of coins. Lists and lookups find only the
 * caller's own orders and convert them with `toBuyerView` before they are returned. A coin
 * purchase writes its number of coins into the order's note, and the hooks for payment and refund
 * read it from there, so later changes to the packages don't affect existing orders.
 */
import { KIND } from '@/areas/order/orderRecord'
import { area, number, page, refuse, text } from '../../core/area'
import { art } from '../../core/db'
import { creditCoins, debitCoins } from '../user/wallet'
import {
  toBuyerView,
  buildOrder,
  deleteOrder,
  findOrders,
  isListed,
  onOrders,
  ownOrder,
  payAgain,
  payByTransfer,
  statusOf,
  type Order,
} from './orders'

/** Coin packages: price, coins, and bonus as a fraction of the coins. */
const packages = [
  { money: 1, coin: 10, ratio: 0 },
  { money: 6, coin: 60, ratio: 0 },
  { money: 10, coin: 100, ratio: 0.1 },
  { money: 30, coin: 300, ratio: 0.1 },
  { money: 98, coin: 980, ratio: 0.15 },
  { money: 198, coin: 1980, ratio: 0.2 },
]

/**
 * An order without a note counts as 0 coins.
 */
const coinsOf = ({ note }: Order) => Number(note?.coins ?? 0)
onOrders(KIND.COINS, {
  paid: (order) => creditCoins(order.userid, coinsOf(order), 'Kiv币充值'),
  // Takes back the same number that was credited, including the bonus.
  refunded: (order) => debitCoins(order.userid, coinsOf(order), 'Kiv币充值退款'),
})

/** Recent and archived orders are separate. A request finds only those of the requested part. */
const isIn = (issegs: unknown, order: Order) => order.issegs === (number(issegs) ? 1 : 0)

/** Filters an order list by kind, status, search text, and recent or archived. */
function matching({ optype, status, query, issegs }: Record<string, unknown>) {
  // Empty parts and 0 are dropped, so '3,,5' gives 3 and 5. An empty list matches all kinds.
  const kinds = text(optype).split(',').map(Number).filter(Boolean)
  const words = text(query).trim()
  // A missing or empty status means any status (-1), whereas '0' filters for status 0.
  const wanted = status === undefined || text(status) === '' ? -1 : number(status)
  return (order: Order) =>
    isIn(issegs, order) &&
    (!kinds.length || kinds.includes(order.optype)) &&
    (wanted === -1 || statusOf(order) === wanted) &&
    (!words || order.ordersn.includes(words) || order.title.includes(words))
}

area({
  '/user/order': ({ me, body }) => {
    const matches = matching(body)
    const mine = findOrders((row) => row.userid === me.id && isListed(row) && matches(row))
    return { list: page(mine, body).map(toBuyerView) }
  },

  '/user/order/myorder': (call) => {
    const order = ownOrder(call)
    return isIn(call.body.issegs, order) ? { order: toBuyerView(order) } : refuse('订单不存在')
  },

  '/user/order/detail': ({ me, body }) => {
    // The number of another user's order gets the same refusal as one that doesn't exist.
    const [found] = findOrders((row) => row.ordersn === text(body.s) && row.userid === me.id)
    return { order: toBuyerView(found ?? refuse('订单不存在')) }
  },

  '/user/order/delete': deleteOrder,
  '/user/order/etfpay': payByTransfer,
  '/paycenter/conpay': payAgain,

  '/payment/config': () => ({ goods: packages }),

  '/payment/build': (call) => {
    const { goodsid, nsize } = call.body
    // The id is the position in `packages`, so reordering them changes what a request buys.
    const goods = packages[number(goodsid)] ?? refuse('没有这个充值套餐')
    const nums = number(nsize)
    if (!Number.isInteger(nums) || nums < 1 || nums > 99) refuse('数量不正确')
    // For the package at 98, the bonus is 980 × 0.15 = 147. Two of them cost 196 and credit 2 ×
    // 1127 = 2254 coins.
    const bonus = Math.round(goods.coin * goods.ratio)
    const name = `${goods.coin + bonus} Kiv币${bonus ? `（含赠送${bonus}）` : ''}`
    const ads = art('coin')
    return buildOrder(call, {
      optype: KIND.COINS,
      title: 'Kiv币充值',
      items: [{ itemid: number(goodsid), name, ads, nums, amount: goods.money * nums }],
      note: { coins: (goods.coin + bonus) * nums },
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
    ].slice(number(body.optype) === KIND.COINS ? 1 : 0),
  }),
})
