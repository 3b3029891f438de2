import type { SubscribedShop } from '@/areas/mall/mallRecord'
import { area, number, page, refuse } from '../../core/area'
import { art, idOf, onAccountDeletion, records } from '../../core/db'
import { goodsOfShop } from './goods'

/** Shops of the official mall and their subscribers. */

interface Shop {
  id: number
  name: string
  logo: string
  desc: string
}

export const shops = records(() => ({
  list: [
    {
      id: 1,
      name: '林夏官方周边店',
      logo: art('sun-with-face'),
      desc: '林夏工作室授权的周边，收入的一部分用于公益。',
    },
    { id: 2, name: '星河文创', logo: art('milky-way'), desc: '把喜欢的星星写进每一天。' },
    { id: 3, name: '小栗子手作', logo: art('chestnut'), desc: '一针一线做的小东西，每周五发货。' },
  ] as Shop[],
  subscribers: [
    { userid: idOf('小满'), shop: 1 },
    { userid: idOf('一只栗子'), shop: 1 },
    // Sample subscribers without a user record.
    ...[1, 2, 3, 4, 5, 6, 7].map((fan) => ({ userid: 10080000 + fan, shop: 2 })),
  ],
}))

export const shopOf = (id: number): Shop =>
  shops.list.find((shop) => shop.id === id) ?? refuse('店铺不存在')

export const subscribersOf = (shop: number) =>
  shops.subscribers.filter((row) => row.shop === shop).map(({ userid }) => userid)

const asSubscribed = ({ id, name, logo }: Shop): SubscribedShop => ({
  id,
  name,
  avatar: logo,
  activitys: goodsOfShop(id).length,
  subscribs: subscribersOf(id).length,
})

function unsubscribe(userid: number, shop?: number) {
  shops.subscribers = shops.subscribers.filter(
    (row) => row.userid !== userid || (shop !== undefined && row.shop !== shop),
  )
}

onAccountDeletion(({ id }) => unsubscribe(id))

area({
  '/mall/index/mysubscribs': ({ me, body }) => {
    const mine = shops.list.filter(({ id }) => subscribersOf(id).includes(me.id))
    return { list: page(mine.map(asSubscribed), body) }
  },

  '/mall/index/subscrib': ({ me, body }) => {
    const { id } = shopOf(number(body.shopid))
    unsubscribe(me.id, id)
    if (number(body.status)) shops.subscribers.push({ userid: me.id, shop: id })
  },
})
