import { KIND } from '@/areas/order/orderRecord'
import { LISTED } from '@/areas/skill/skillRecord'
import { timesMoney, toCents } from '@/libs/core/money'
import { USAGE } from '@/state/squareRecord'
import { area, number, refuse, text, type Body } from '../../core/area'
import { nextId } from '../../core/db'
import { checkName } from '../order/basket'
import { buildOrder, onOrders, notify, type Order } from '../order/orders'
import { newJob, newJobId } from './job'
import { coverOf, findShop, skill } from './skill'

/** Buying a service of a shop. */

interface Offer {
  merchantid: number
  serviceid: number
  /** What was shown: its name, and the price of one piece. */
  title?: unknown
  price: number
}

/** What is bought, as long as its shop offers it like this. */
function wanted({ merchantid, serviceid, title, price }: Offer) {
  const shop = findShop(merchantid)
  if (shop?.status !== LISTED) return refuse('该店铺未上架')
  const service = shop.services.find(({ id }) => id === serviceid)
  if (!service?.status) return refuse('该服务未上架')
  checkName(service.title, title)
  const isSame = toCents(service.price) === toCents(price)
  return isSame ? { shop, service } : refuse('价格有变动，请确认后重新付款')
}

/** What an order is for, as it was shown. */
const offerIn = ({ note }: Order) => ({ ...note }) as unknown as Offer

/** A service was bought: its shop has something to do. */
function paid(order: Order) {
  const { shop, service } = wanted(offerIn(order))
  const [line] = order.items
  const job = newJob({
    id: order.refid,
    idstr: shop.idstr,
    userid: order.userid,
    opuserid: shop.userid,
    title: service.title,
    desc: order.remark ?? '',
    sdesc: service.desc,
    ads: coverOf(service, shop),
    ostype: service.ostype,
    price: line!.amount,
    isoverpay: 1,
    original: 1,
    serviceid: service.id,
    merchantid: shop.id,
  })
  skill.jobs.unshift(job)
  notify(order, 'booked', `${line!.nums}`)
}

onOrders(KIND.SERVICE, { payable: (order) => void wanted(offerIn(order)), paid })

area({
  '/skill/service/build': (call) => {
    const { me, body } = call
    const { id, nums: count, title, price } = (body.item ?? {}) as Body
    const nums = number(count)
    const offer = {
      merchantid: number(body.merchantid),
      serviceid: number(id),
      title,
      price: number(price),
    }
    const { shop, service } = wanted(offer)
    if (shop.userid === me.id) refuse('不能购买自己的服务')
    if (!Number.isInteger(nums) || nums < 1 || nums > 9999) refuse('请选择购买数量')
    if (!text(body.remark)) refuse('请填写备注!')
    const { id: itemid, title: name } = service
    const ads = coverOf(service, shop)
    const amount = timesMoney(service.price, nums)
    const line = { itemid, idstr: shop.idstr, name, ads, nums, amount }
    return buildOrder(call, {
      optype: KIND.SERVICE,
      title: name,
      usage: USAGE.SKILL,
      refid: newJobId(),
      items: [{ id: nextId('orderLine'), ...line }],
      note: { ...offer },
    })
  },
})
