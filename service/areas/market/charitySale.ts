import { PUBLISHED, type CharitySale, type SaleContributor } from '@/areas/market/marketRecord'
import { addMoney } from '@/libs/core/money'
import { area, number, page, type Body } from '../../core/area'
import { publicProfile, poster } from '../../core/db'
import { paidSum } from '../order/orders'
import { findStar } from '../star/stars'
import { market, type Goods } from './goods'
import { toListed } from './handlers'
import { proceedsOf } from './sales'

/** Charity sales: goods of the market whose proceeds are donated in the name of a star. */

const goodsOfSale = ({ starid }: Body): Goods[] =>
  market.goods
    .filter((goods) => goods.isgysite && goods.ischeck === PUBLISHED)
    .filter((goods) => !number(starid) || goods.starid === number(starid))
    .sort((one, other) => other.stime - one.stime)

/** Returns the donated proceeds of each seller. Goods count once their buyers have received them. */
function contributors(body: Body): SaleContributor[] {
  const sums = new Map<number, number>()
  for (const goods of goodsOfSale(body).filter(({ received }) => received)) {
    const sum = addMoney(sums.get(goods.userid) ?? 0, paidSum(proceedsOf(goods)))
    sums.set(goods.userid, sum)
  }
  return [...sums]
    .sort(([, one], [, other]) => other - one)
    .map(([userid, ttlAmount]) => ({ user: publicProfile(userid), ttlAmount }))
}

const LINXIA = 1
const stars = {
  [LINXIA]: poster('sunflower', '750x320', '林夏 · 旧物义卖', '每一件都变成一本书'),
  shareText: '林夏的旧物义卖开始啦，快来挑一件，也捐一件吧',
}

area({
  '/activity/gymarket/nsize': ({ body }): CharitySale => ({
    nsize: goodsOfSale(body).length,
    star: findStar(body.starid)?.star,
    stars,
  }),
  '/activity/gymarket/stats': ({ body }) => ({ list: page(contributors(body), body) }),
  '/activity/gymarket': ({ body }) => ({ list: page(goodsOfSale(body), body).map(toListed) }),
})
