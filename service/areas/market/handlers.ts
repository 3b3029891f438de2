import {
  AUCTION,
  DRAW,
  FIXED_PRICE,
  PUBLISHED,
  type GoodsRow,
  type MarketConfig,
  type OwnGoods,
  type SentGoods,
} from '@/areas/market/marketRecord'
import { REFUNDED, REFUNDING } from '@/areas/order/orderRecord'
import { DAY } from '@/libs/core/dates'
import { parseAttachments } from '@/libs/core/texts'
import type { Address } from '@/state/userRecord'
import {
  area,
  number,
  page,
  refuse,
  refuseAccess,
  text,
  type Body,
  type Call,
} from '../../core/area'
import { seconds } from '../../core/clock'
import { config } from '../../core/config'
import { publicProfile } from '../../core/db'
import { toHtml } from '../../core/webPage'
import { MARKET_PROJECT } from '../charity/catalogue'
import { addSearch } from '../home/search'
import { paidSum } from '../order/orders'
import {
  bidsOn,
  bidTermsOf,
  everPaidFor,
  goodsOf,
  isOver,
  isSeenBy,
  market,
  paymentsFor,
  SOLD,
  standingsOf,
  type Goods,
} from './goods'
import { SALE_DAYS } from './publish'
import { disputeAbout } from './sales'

/** Requests for browsing the second-hand market, and for the user's own goods. */

const marketConfig = (): MarketConfig => ({
  category: config.market.category,
  gysiteid: MARKET_PROJECT.id,
  gysitename: MARKET_PROJECT.title,
  marketexp: SALE_DAYS,
})

const toRow = (goods: Goods): Omit<GoodsRow, 'jusers'> => ({
  id: goods.id,
  idstr: goods.idstr,
  title: goods.title,
  ads: goods.ads,
  optype: goods.optype,
  amount: goods.amount,
  paystats: goods.optype === DRAW ? paidSum(paymentsFor(goods)) : 0,
  joinstats: bidsOn(goods),
  status: goods.status,
  isexpire: isOver(goods) ? 1 : 0,
  isgysite: goods.isgysite,
})

const biddersOf = (goods: Goods) => (goods.optype === AUCTION ? standingsOf(goods) : [])

/** Returns the goods as a row of a list. */
export const toListed = (goods: Goods): GoodsRow => ({ ...toRow(goods), jusers: biddersOf(goods) })

/** Returns the lowest possible payment. A share of a draw costs 1 yuan. */
const priceOf = ({ optype, amount }: Goods) => (optype === DRAW ? 1 : amount)

/** Searches the market. Goods that are still available come first. */
function found({ query, categoryid, minprice, maxprice }: Body): Goods[] {
  const words = text(query).trim().toLowerCase()
  const [category, least, most] = [categoryid, minprice, maxprice].map(number)
  const isGone = (goods: Goods) => Number(goods.status === SOLD || isOver(goods))
  return market.goods
    .filter(
      (goods) =>
        goods.ischeck === PUBLISHED &&
        `${goods.title}${goods.desc}`.toLowerCase().includes(words) &&
        (!category || goods.categoryid === category) &&
        priceOf(goods) >= least! &&
        priceOf(goods) <= (most || Infinity),
    )
    .sort((one, other) => isGone(one) - isGone(other) || other.stime - one.stime)
}

/** Returns the goods that a request names, if the user may see them. */
function goodsFor({ body, user }: Call): Goods {
  const goods = market.goods.find(
    ({ id, idstr }) => idstr === text(body.idstr) || id === number(body.id),
  )
  if (!goods) return refuse('该宝贝不存在')
  return isSeenBy(goods, user?.id) ? goods : refuseAccess('该宝贝未上架')
}

function toDetail(goods: Goods, { user, origin }: Call): SentGoods {
  const { userid, title, idstr, location } = goods
  // Other users see the street that the seller has published, but not the exact position.
  const place = location && (userid === user?.id ? location : { ...location, point: '' })
  return {
    ...toRow(goods),
    userid,
    desc: toHtml(goods.desc),
    thumbs: goods.thumbs,
    video: goods.video,
    oprice: goods.oprice,
    postfee: goods.postfee,
    nsize: 1,
    ischeck: goods.ischeck,
    lsttime: Math.max(goods.etime - seconds(), 0),
    categoryid: goods.categoryid,
    location: place ? JSON.stringify(place) : '',
    buyer: goods.buyerid ? publicProfile(goods.buyerid) : null,
    iviewtime: goods.viewtime,
    anoyous: '/static/image/boy.png',
    sharelink: `${origin}/#/pages/market/detail?idstr=${encodeURIComponent(idstr)}`,
    sharetext: `我在 @Zelvo 集市看到「${title}」，快来看看！`,
  }
}

/** Returns the buyer's order, even if it was refunded. */
const soldBy = (goods: Goods) =>
  [...paymentsFor(goods), ...everPaidFor(goods)].find(({ userid }) => userid === goods.buyerid)

/**
 * Returns 0 without a refund request, 1 if the seller has to respond, 2 if the seller has refused, and 3 after the
 * refund.
 */
function refundStatus(goods: Goods, status?: number): number {
  if (status === REFUNDED) return 3
  if (status !== REFUNDING) return 0
  return disputeAbout(goods)?.isreject ? 2 : 1
}

/**
 * Returns the remaining days of a sale, rounded up, or -1 after its end. A sale that hasn't begun has all of its days
 * left.
 */
const daysLeft = (goods: Goods) => {
  if (goods.optype === FIXED_PRICE) return 99
  if (isOver(goods)) return -1
  return goods.etime ? Math.ceil((goods.etime - seconds()) / DAY) : SALE_DAYS
}

function toOwn(goods: Goods): OwnGoods {
  const order = soldBy(goods)
  return {
    ...toRow(goods),
    ischeck: goods.ischeck,
    remark: goods.remark,
    buyerid: goods.buyerid,
    refundstatus: refundStatus(goods, order?.status),
    eventid: order?.eventid ?? 0,
    shipstatus: goods.received ? 2 : goods.waybill ? 1 : 0,
    isreject: goods.isreject,
    isexpire: daysLeft(goods),
    // Only a refund to the buyer counts. Refunds to losing bidders don't affect the sale.
    isreflush: order?.status === REFUNDED ? 1 : 0,
    express: goods.waybill,
    address: order?.attchs ? (parseAttachments<Address>(order.attchs) as Address) : null,
    buyerremark: order?.remark,
  }
}

addSearch('market', (query) =>
  found({ query }).map((goods) => ({ ...toRow(goods), amount: priceOf(goods) })),
)

area({
  '/market': ({ body }) => ({
    list: page(found(body), body).map(toListed),
    config: marketConfig(),
  }),

  '/market/detail': (call) => {
    const goods = goodsFor(call)
    if (goods.userid === call.user?.id) goods.viewtime = seconds()
    return { datas: toDetail(goods, call) }
  },

  '/market/basic': (call) => {
    const { id, idstr, userid, title, ads, amount } = goodsFor(call)
    return { datas: { id, idstr, userid, title, ads, amount } }
  },

  '/market/auction/stats': ({ body }) => ({ datas: biddersOf(goodsOf(number(body.goodsid))) }),

  '/market/auction/minprice': ({ me, body }) => bidTermsOf(goodsOf(number(body.goodsid)), me.id),

  '/market/mine': ({ me, body }) => {
    const own = market.goods.filter(({ userid }) => userid === me.id)
    own.forEach((goods) => (goods.viewtime = seconds()))
    own.sort((one, other) => other.stime - one.stime)
    return { list: page(own, body).map(toOwn) }
  },
})
