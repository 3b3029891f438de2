import type { SubscribedShop } from '@/areas/mall/mallSrv'
import { area, number, page, refuse } from '../../core/area'
import { art, onGone, records } from '../../core/db'

/** The shops of the official mall, and who is told of their new goods. */

interface Shop {
  id: number
  name: string
  logo: string
}

export const shops = records(() => ({
  list: [
    { id: 1, name: '林夏官方周边店', logo: art('sun-with-face') },
    { id: 2, name: '星河文创', logo: art('milky-way') },
    { id: 3, name: '小栗子手作', logo: art('chestnut') },
  ] as Shop[],
  subscribers: [
    { userid: 10086201, shop: 1 },
    { userid: 10086202, shop: 1 },
  ],
}))

export const subscribersOf = (shop: number) =>
  shops.subscribers.filter((row) => row.shop === shop).map(({ userid }) => userid)

const asSubscribed = ({ id, name, logo }: Shop): SubscribedShop => ({
  id,
  name,
  avatar: logo,
  activitys: 0,
  subscribs: subscribersOf(id).length,
})

function unsubscribe(userid: number, shop?: number) {
  shops.subscribers = shops.subscribers.filter(
    (row) => row.userid !== userid || (shop !== undefined && row.shop !== shop),
  )
}

onGone(({ id }) => unsubscribe(id))

area({
  '/mall/index/mysubscribs': ({ me, body }) => {
    const mine = shops.list.filter(({ id }) => subscribersOf(id).includes(me.id))
    return { list: page(mine.map(asSubscribed), body) }
  },

  '/mall/index/subscrib': ({ me, body }) => {
    const { id } =
      shops.list.find((shop) => shop.id === number(body.shopid)) ?? refuse('店铺不存在')
    unsubscribe(me.id, id)
    if (number(body.status)) shops.subscribers.push({ userid: me.id, shop: id })
  },
})
