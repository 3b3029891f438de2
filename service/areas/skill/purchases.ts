import { KIND } from '@/areas/order/orderRecord'
import { LISTED } from '@/areas/skill/skillRecord'
import { timesMoney, toCents } from '@/libs/core/money'
import { USAGE } from '@/state/squareRecord'
import { area, number, refuse, text, type Body } from '../../core/area'
import { nextId } from '../../core/db'
import { requireSameName } from '../order/basket'
import { buildOrder, onOrders, notify, type Order } from '../order/orders'
import { newJob, newJobId } from './job'
import { coverOf, findShop, skill } from './skill'

/** Purchases of a shop's services. */

interface Offer {
  merchantid: number
  serviceid: number
  /** Name and unit price that the buyer has seen. */
  title?: unknown
  price: number
}

/** Returns the service, or refuses it if the shop has changed or withdrawn it in the meantime. */
function wanted({ merchantid, serviceid, title, price }: Offer) {
  const shop = findShop(merchantid)
  if (shop?.status !== LISTED) return refuse('该店铺未上架')
  const service = shop.services.find(({ id }) => id === serviceid)
  if (!service?.status) return refuse('该服务未上架')
  requireSameName(service.title, title)
  const isSame = toCents(service.price) === toCents(price)
  return isSame ? { shop, service } : refuse('价格有变动，请确认后重新付款')
}

/** The offer that the buyer has seen, stored with the order. */
const offerIn = ({ note }: Order) => ({ ...note }) as unknown as Offer

/** Creates the job for a paid service and notifies the shop. */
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

onOrders(KIND.SERVICE, { requirePayable: (order) => void wanted(offerIn(order)), paid })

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
