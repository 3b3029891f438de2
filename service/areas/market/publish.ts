import {
  BLOCKED,
  FIXED_PRICE,
  IN_REVIEW,
  PUBLISHED,
  reviewStates,
  saleModes,
  WITHDRAWN,
  type GoodsPlace,
  type SaleMode,
} from '@/areas/market/marketRecord'
import { DAY } from '@/libs/core/dates'
import {
  area,
  moneyOf,
  number,
  refuse,
  text,
  uploadOf,
  uploadsOf,
  typedText,
  type Body,
} from '../../core/area'
import { seconds } from '../../core/clock'
import { config } from '../../core/config'
import { nextId, onAccountDeletion, publicProfile } from '../../core/db'
import { byId, onCorrectedForm } from '../../core/once'
import { addDesk } from '../../core/operator'
import { starOf } from '../star/stars'
import { sendNotice } from '../user/notices'
import { findGoods, market, ON_SALE, payBack, type Goods } from './goods'
import { requireUntouched, ownGoods, tellSeller } from './sales'

/** Publishing goods, and changing them until somebody has paid. */

/** Duration of draws and auctions in days. */
export const SALE_DAYS = 7

/** Reads the seller's location. It is stored only if the seller publishes it. */
function placeOf(value: unknown): GoodsPlace | null {
  const { isopen, address, point } = (value ?? {}) as Body
  if (!number(isopen)) return null
  const { longitude, latitude } = (point ?? {}) as Body
  return {
    isopen: 1,
    address: text(address).slice(0, 200),
    point: longitude ? { longitude: number(longitude), latitude: number(latitude) } : '',
  }
}

/** Reads the form of a sale, and refuses invalid fields. */
function offerOf(body: Body) {
  const offer = {
    optype: number(body.optype) as SaleMode,
    categoryid: number(body.categoryid),
    title: typedText(body.title, 200, '标题'),
    desc: typedText(body.desc, 5000, '描述'),
    ads: uploadOf(body.ads, '请上传二手宣传图'),
    thumbs: uploadsOf(body.thumbs),
    video: text(body.video) && uploadOf(body.video, '请重新上传视频'),
    amount: moneyOf(body.amount),
    oprice: moneyOf(body.oprice, '原价'),
    postfee: moneyOf(body.postfee, '邮费'),
    isgysite: number(body.isgysite) ? 1 : 0,
    starid: number(body.starid),
    location: placeOf(body.location),
  }
  if (!saleModes[offer.optype]) refuse('请选择交易模式')
  if (!config.market.category[offer.categoryid] || !offer.categoryid) refuse('请选择物品分类')
  if (offer.title.length < 3 || offer.desc.length < 3) refuse('标题和描述至少有3个字符')
  if (offer.amount < 0.01) refuse('商品交易金额太小了哟。')
  if (offer.isgysite && !offer.starid) refuse('请先前往添加明星信息')
  if (offer.isgysite) starOf(offer.starid)
  return offer
}

/** Publishes goods. The term of a draw or auction begins now. */
function list(goods: Goods) {
  const stime = seconds()
  const etime = goods.optype === FIXED_PRICE ? 0 : stime + SALE_DAYS * DAY
  Object.assign(goods, { ischeck: PUBLISHED, remark: '', stime, etime })
}

/**
 * Publishes goods with a fixed price at once. Staff review draws and auctions first, and also changes and copies of
 * goods that were blocked or are still in review.
 */
function submit(goods: Goods, before?: Goods) {
  // The seller's decision about an earlier draw doesn't apply to the new one.
  goods.isreject = 0
  const isSuspect = !!before && [BLOCKED, IN_REVIEW].includes(before.ischeck)
  if (goods.optype === FIXED_PRICE && !isSuspect) list(goods)
  else Object.assign(goods, { ischeck: IN_REVIEW, etime: 0 })
  return { id: goods.id, ischeck: goods.ischeck, idstr: goods.idstr }
}

function add(userid: number, offer: ReturnType<typeof offerOf>): Goods {
  const goods: Goods = {
    ...offer,
    id: nextId('marketGoods', 7101),
    idstr: crypto.randomUUID().slice(0, 13),
    userid,
    ischeck: IN_REVIEW,
    remark: '',
    status: ON_SALE,
    stime: seconds(),
    etime: 0,
    viewtime: seconds(),
    buyerid: 0,
    isreject: 0,
    waybill: null,
    sent: 0,
    received: false,
  }
  market.goods.unshift(goods)
  return goods
}

onCorrectedForm({ '/market/apply': byId })

area({
  '/market/apply': ({ me, body }) => {
    const offer = offerOf(body)
    if (!me.phone) refuse('请先绑定手机号')
    if (!number(body.id)) return submit(add(me.id, offer))

    const goods = ownGoods(me.id, body.id)
    requireUntouched(goods)
    // Published goods keep their sale mode. Draws and auctions also keep their amount.
    if (goods.ischeck === PUBLISHED) {
      offer.optype = goods.optype
      if (goods.optype !== FIXED_PRICE) offer.amount = goods.amount
    }
    Object.assign(goods, offer)
    return submit(goods, goods)
  },

  '/market/index/cpgoods': ({ me, body }) => {
    // The copy has the fields of the form only, not the result of the first sale.
    const goods = ownGoods(me.id, body.id)
    return submit(add(me.id, offerOf({ ...goods })), goods)
  },

  '/market/reflush': ({ me, body }) => {
    const goods = ownGoods(me.id, body.id)
    if (goods.ischeck !== PUBLISHED || goods.status !== ON_SALE) refuse('该宝贝未在出售中')
    goods.stime = seconds()
  },
})

/** Withdraws the goods of a deleted account and refunds their payments. */
onAccountDeletion(({ id }) => {
  for (const goods of market.goods) {
    if (goods.userid !== id || goods.status !== ON_SALE) continue
    goods.ischeck = WITHDRAWN
    payBack(goods)
  }
})

const review = (work: (goods: Goods) => void) => (fields: Record<string, string>) => {
  const goods = findGoods(Number(fields.id))
  if (goods) work(goods)
}

addDesk('market', {
  title: '二手物品',
  rows: () =>
    market.goods
      .filter(({ status }) => status === ON_SALE)
      .sort((one, other) => one.ischeck - other.ischeck || other.stime - one.stime)
      .map((goods) => ({
        id: goods.id,
        text: `${publicProfile(goods.userid).nick} · ${goods.title} · ${saleModes[goods.optype]} ¥${goods.amount} · ${reviewStates[goods.ischeck]}`,
        actions:
          goods.ischeck === IN_REVIEW ? ['通过', '屏蔽'] : goods.ischeck === 1 ? ['屏蔽'] : [],
      })),
  actions: {
    通过: review((goods) => {
      list(goods)
      sendNotice(goods.userid, '宝贝已上架', `「${goods.title}」已通过审核`, '/pages/mine/market')
    }),
    屏蔽: review((goods) => {
      Object.assign(goods, { ischeck: BLOCKED, remark: '图片与描述不符' })
      payBack(goods, '宝贝已被屏蔽')
      tellSeller(goods, 'blocked', goods.remark)
    }),
  },
})
