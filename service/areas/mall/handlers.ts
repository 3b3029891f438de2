import { freightOf, type MallDetail, type SentGoods } from '@/areas/mall/mallRecord'
import { KIND, type OrderLine } from '@/areas/order/orderRecord'
import { timesMoney } from '@/libs/core/money'
import { USAGE } from '@/state/squareRecord'
import { area, number, page, refuse, rowsOf, text, type Call } from '../../core/area'
import { isRemote } from '../../core/config'
import { nextId } from '../../core/db'
import { addSearch } from '../home/search'
import { requireAvailable, remarksOf, wantedPieces } from '../order/basket'
import { buildOrder, onOrders } from '../order/orders'
import { chosenAddress } from '../user/addresses'
import {
  goodsOf,
  goodsOfShop,
  mall,
  salesOf,
  soldOf,
  storeOf,
  tags,
  type StoredGoods,
} from './goods'
import { shops, shopOf, subscribersOf } from './shops'

/** Requests and orders of the official mall. */

function rowOf(row: StoredGoods): SentGoods {
  const { id, name, ads, link, size, shopid } = row
  const { logo, name: title } = shopOf(shopid)
  const [width, height] = size
  const adssize = JSON.stringify({ width, height })
  return { id, name, ads, adssize, link, shop: { logo, name: title }, ...salesOf(row) }
}

const cheapest = ({ variants }: StoredGoods) => Math.min(...variants.map(({ price }) => price))

function detailOf(row: StoredGoods): MallDetail {
  const {
    variants,
    shopid,
    remarks,
    id,
    name: title,
    ads,
    desc: words,
    thumbs,
    postage,
    remtepostage,
  } = row
  const sold = soldOf(row)
  const { name, logo, desc } = shopOf(shopid)
  return {
    id,
    name: title,
    ads,
    desc: words,
    thumbs,
    postage,
    remtepostage,
    ...salesOf(row),
    goods: variants.map((variant) => {
      const { id, name, ads, memo, price, maxbuy } = variant
      const store = storeOf(variant, sold)
      return { id, name, ads, memo, price, store, xstore: store, maxbuy }
    }),
    minprice: cheapest(row),
    isremark: remarks.length ? 1 : 0,
    remarks,
    shopid,
    shop: { name, logo, desc },
    sharelink: '',
    sharetext: `${name}的「${title}」`,
  }
}

const search = (words: string) => mall.goods.filter(({ name }) => name.includes(words))
addSearch('small', (words) =>
  search(words).map((row) => ({ ...rowOf(row), amount: cheapest(row) })),
)

const variantOf = ({ variants }: StoredGoods, id: number) =>
  variants.find((row) => row.id === id) ?? refuse('商品已下架')

/** Refuses more pieces than are in stock or than one user may buy. */
function requireAvailableLines(
  goods: StoredGoods,
  userid: number,
  lines: Pick<OrderLine, 'itemid' | 'nums'>[],
) {
  const sold = soldOf(goods)
  const bought = soldOf(goods, userid)
  for (const { itemid, nums } of lines) {
    const variant = variantOf(goods, itemid)
    requireAvailable(variant, nums, { store: storeOf(variant, sold), bought: bought[itemid] })
  }
}

onOrders(KIND.MALL, {
  requirePayable: ({ refid, userid, items }) =>
    requireAvailableLines(goodsOf(refid), userid, items),
  freight: ({ refid }, { citykey }) =>
    freightOf(goodsOf(refid), citykey, isRemote(citykey)) ?? Infinity,
})

/** Order lines for the variants that the user has chosen. */
const chosenLines = (goods: StoredGoods, sent: unknown) =>
  [...wantedPieces(sent)].map(([id, nums]) => {
    const variant = variantOf(goods, id)
    const { ads, price } = variant
    const amount = timesMoney(price, nums)
    // Orders show only the line's name, so it includes the goods.
    const name = goods.variants.length > 1 ? `${goods.name} ${variant.name}` : goods.name
    return { id: nextId('orderLine'), itemid: id, yyaid: goods.id, name, ads, nums, amount }
  })

function build(call: Call) {
  const { me, body } = call
  const [first] = rowsOf(body.items)
  const goods = goodsOf(number(first?.goodsid))
  const items = chosenLines(goods, body.items)
  requireAvailableLines(goods, me.id, items)
  const address = chosenAddress(call)
  const postage = freightOf(goods, address.citykey, isRemote(address.citykey))
  if (postage === undefined) refuse('请补充选择地区')
  return buildOrder(call, {
    optype: KIND.MALL,
    usage: USAGE.MALL,
    title: goods.name,
    items,
    postage,
    refid: goods.id,
    isrefunds: 1,
    address,
    remarks: remarksOf(goods.remarks, body.remarks),
  })
}

area({
  '/mall/index/config': () => ({
    config: { tags },
    list: shops.list.map(({ id, logo, name }) => ({ id, logo, name })),
  }),

  '/mall/index/goods': ({ body }) => {
    const [tag, shop] = [number(body.tagid), number(body.shopid)]
    const found = search(text(body.query).trim()).filter(
      ({ tagid, shopid }) => (!tag || tagid === tag) && (!shop || shopid === shop),
    )
    return { list: page(found, body).map(rowOf) }
  },

  '/mall/index/detail': ({ body }) => ({ datas: detailOf(goodsOf(number(body.id))) }),

  '/mall/index/shop': ({ body, user }) => {
    const { id, name, logo, desc } = shopOf(number(body.id))
    const subscribers = subscribersOf(id)
    return {
      shop: {
        name,
        logo,
        desc,
        goods: goodsOfShop(id).length,
        subscribs: subscribers.length,
        issub: user && subscribers.includes(user.id) ? 1 : 0,
      },
    }
  },

  '/mall/index/buystats': ({ me, body }) => ({
    stats: soldOf(goodsOf(number(body.goodsid)), me.id),
  }),

  '/mall/index/build': build,
})
