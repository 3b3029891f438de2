/*
 * Sells pet food and reports who gave how much. `build` checks the request and passes the content
 * from `foodOrder` to `buildOrder`; once the order is paid, the hook records a donation with its
 * points. The total, both rankings and the staff desk start from `given()`, so an order counts
 * while its status is PAID and drops out after a refund. No running totals are stored that could
 * drift from the orders.
 */
import {
  donationOf,
  type FoodCampaign,
  type FoodDonor,
  type FoodStory,
  type FoodStar,
} from '@/areas/campaign/petFoodRecord'
import { KIND, PAID } from '@/areas/order/orderRecord'
import { area, number, page, refuse, text } from '../../core/area'
import { art, publicProfile, records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { ANIMALS } from '../charity/catalogue'
import { recordDonation } from '../charity/donations'
import { buildOrder, onOrders, ordersOfKind, type Order } from '../order/orders'
import { starOf } from '../star/stars'
import { config, foodOrder, isFood, RESCUERS, weightOf } from './foodOrders'
import { samplePetFood } from './samplePetFood'

/**
 * Fans buy food for stray cats and dogs in the name of a star. Totals and rankings are derived from the paid orders.
 */

onOrders(KIND.PETS, {
  about: isFood,
  // `about` limits this hook to food, because orders for a certain pet share the kind. The points
  // come from the order's amount, and the order itself is handed over with the record.
  paid: (order) =>
    void recordDonation({
      userid: order.userid,
      starid: order.starid,
      orders: [order],
      gyobject: ANIMALS,
      gyprojects: order.title,
      gyorgs: RESCUERS.title,
      ads: order.items[0]!.ads,
      points: donationOf(order.amount, config).points,
    }),
})

const story = (emoji: string, title: string, link: string): FoodStory => ({
  link: { value: link },
  image: { value: art(emoji, '600x400') },
  title: { value: title },
})

/**
 * The grams in the first title are fixed text and don't follow the total that `main` returns.
 */
const news = [
  story('cat-face', '上个月你们送出了98000克', '/pages/index/detail?id=111'),
  story('dog-face', '它们还在等一个家', '/pages/activity/petsite'),
  story('paw-prints', RESCUERS.title, `/pages/benefit/organization?id=${RESCUERS.id}`),
]

// The sample orders are created for their effect on the order records. This module keeps nothing
// of its own, hence the empty object.
records(() => {
  samplePetFood()
  return {}
})

/* Totals and rankings. */

const given = () =>
  ordersOfKind(KIND.PETS).filter((order) => order.status === PAID && isFood(order))

/**
 * The start value 0 makes an empty list weigh 0 instead of throwing.
 */
const sum = (orders: readonly Order[]) =>
  orders.reduce((grams, order) => grams + weightOf(order), 0)

/** Sums up the grams by star or by user, the highest first. */
function ranking(orders: readonly Order[], by: 'starid' | 'userid') {
  // The set leaves one row per id, however many orders it has. Orders of 2000 and 600 grams for
  // star 2 and one of 2000 for star 1 give star 2 with 2600, then star 1 with 2000.
  const ids = [...new Set(orders.map((order) => order[by]))]
  return ids
    .map((id) => ({ id, ttlFoods: sum(orders.filter((order) => order[by] === id)) }))
    .sort((one, other) => other.ttlFoods - one.ttlFoods)
}

area({
  '/activity/petfood/main': (): FoodCampaign => ({
    weight: sum(given()),
    config,
    news: { item: news },
  }),

  '/activity/petfood/rank': ({ body }): { list: FoodStar[] } => ({
    list: page(ranking(given(), 'starid'), body).map(({ id: starid, ttlFoods }) => {
      // Picks two fields so that the rest of the star's record stays out of the reply.
      const { star, avatar } = starOf(starid)
      return { starid, star: { star, avatar }, ttlFoods }
    }),
  }),

  '/activity/petfood/urank': ({ body }): { list: FoodDonor[] } => {
    // The filter has to come before the ranking: a fan who gave 2000 grams for this star and 600
    // for another must appear here with 2000.
    const forStar = given().filter(({ starid }) => starid === number(body.starid))
    return {
      list: page(ranking(forStar, 'userid'), body).map(({ id, ttlFoods }) => ({
        user: publicProfile(id),
        ttlFoods,
      })),
    }
  },

  '/activity/petfood/build': (call) => {
    // An amount in the body is not read here; the price follows from the type and the period. The
    // email is trimmed first, so blanks alone are refused.
    const { body } = call
    const email = text(body.email).trim()
    if (!number(body.starid)) refuse('请选择关联明星')
    if (!email) refuse('请填写邮箱地址')
    const choice = { ftype: text(body.ftype), days: text(body.days) }
    // The order gets the id of the star that was found, not the raw value from the request.
    return buildOrder(call, foodOrder(choice, starOf(body.starid).id, email))
  },
})

/** Staff send the certificates by email. */
addDesk('petfood', {
  title: '毛孩子的一餐 · 电子证书',
  // Orders without an email are left out, since there is nowhere to send their certificate.
  rows: () =>
    given()
      .filter(({ note }) => note?.email)
      .map((order) => ({
        id: order.id,
        text: `${publicProfile(order.userid).nick} · ${starOf(order.starid).star} · ${weightOf(order)}g · ${text(order.note?.email)}`,
        actions: [],
      })),
  actions: {},
})
