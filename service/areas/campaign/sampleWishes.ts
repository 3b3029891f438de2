/*
 * Turns the wish orders it is given, plus five paid ones it creates, into sample wishes in various
 * states. Open refund requests are settled first, because the state of a wish is derived from the
 * status of its order. One paid order is then shipped and another gets an additional amount to
 * pay.
 */
import { GRANTED, REFUSED, WAITING, type Wish } from '@/areas/campaign/wishRecord'
import { KIND, PAID, REFUNDED, REFUNDING } from '@/areas/order/orderRecord'
import { art, db, idOf, nextId } from '../../core/db'
import { shipOrder } from '../order/afterSales'
import { changeOrder, type Order } from '../order/orders'
import { paidBefore } from '../order/pastOrders'

/** Wishes of the sample users and some others. */

const TEXTS = [
  '希望巡演能来我的城市',
  '想要一张写着名字的签名照',
  '希望妈妈也能一起去看演唱会',
  '想在生日那天收到一句祝福',
  '希望林夏的新歌能拿第一',
  '想和三年没见的同担一起追一次现场',
  '希望高考顺利，去有他的城市读书',
  '想给后援会的大家做一本纪念册',
  '希望周屿好好吃饭、好好睡觉',
  '想亲手把信交给她',
  '希望外婆的病快点好起来',
]

const OTHERS = ['阿柚', '北北', '青提', '阿海', '小林同学']

/** Creates a paid wish of some days ago. */
function wishOf(nickname: string, index: number): Order {
  const line = { itemid: 1, name: '许愿盒', ads: art('shooting-star'), nums: 1, amount: 9.9 }
  const purchase = { optype: KIND.WISH, title: '许愿盒', items: [line] }
  // The first is 4 * 24 = 96 hours old, the fifth 8 * 24 = 192.
  return paidBefore(idOf(nickname), purchase, (index + 4) * 24)
}

export function sampleWishes(ordered: readonly Order[]): Wish[] {
  // Old refund requests have been decided.
  for (const order of ordered) {
    if (order.status === REFUNDING) changeOrder(order, { status: REFUNDED })
  }
  const orders = [...ordered, ...OTHERS.map(wishOf)]
  // Takes the first two paid orders in list order: the first will owe 20 more, the second is
  // shipped and so must count as granted.
  const [hard, sent] = orders.filter(({ status }) => status === PAID)
  shipOrder(sent!, 'shunfeng', `SF13${sent!.stime}`)
  const stateOf = (order: Order, index: number) => {
    if (order.status === REFUNDED) return REFUSED
    // The position tells the created orders apart: with two given orders, indexes 2 to 6 are
    // granted. A given order that is neither refunded nor shipped here stays waiting.
    return order === sent || index >= ordered.length ? GRANTED : WAITING
  }
  return orders.map((order, index) => ({
    id: nextId('wish'),
    phone: db.users.find(({ id }) => id === order.userid)?.phone ?? '',
    weixin: `zelvo_${order.userid % 1000}`,
    remark: TEXTS[index % TEXTS.length]!,
    ischeck: stateOf(order, index),
    money: order === hard ? 20 : 0,
    bkorderid: 0,
    orderid: order.id,
  }))
}
