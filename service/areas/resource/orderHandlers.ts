import type { OrderLine } from '@/areas/order/orderRecord'
import { area, number, refuse, text, type Body } from '../../core/area'
import { CONTACTS } from '../../core/config'
import { db, nextId, type UserRecord } from '../../core/db'
import { addDesk } from '../../core/operator'
import { buildOrder, findOrders, newOrderId, onOrders, ownOrder, type Order } from '../order/orders'
import { placementNeeds } from './placementNeeds'
import { priceEntry, releaseDays, resourceOf, takeDays, unitPrice } from './resources'

/** Orders of support placements, and what their buyers add to them. */

const RESOURCE = 7
/** Where discount cards for them are good, and who helps with them. */
const USAGE = 2

const release = ({ id }: Order) => releaseDays(id)
onOrders(RESOURCE, { closed: release, refunded: release })

const ids = (value: unknown) => text(value).split(',').map(Number).filter(Boolean)

/** A line at the price of the service's own records. Its days are held for the order. */
function orderLine(entry: Body, user: UserRecord, orderid: number): OrderLine {
  const { id: itemid, title, ads, type } = resourceOf(number(entry.id))
  const nums = number(entry.nums)
  const reserve = text(entry.reserve)
  const amount = priceEntry(itemid, takeDays(itemid, reserve, nums, orderid), nums, user)
  if (amount < 0) refuse(`「${title}」已下架`)
  return {
    id: nextId('orderLine'),
    itemid,
    name: title,
    ads,
    nums,
    amount,
    reserve,
    desc: JSON.stringify({ reserve }),
    remark: text(entry.remark),
    attchs: placementNeeds(type),
  }
}

const titleOf = (items: OrderLine[]) =>
  items.length > 1 ? `${items[0]!.name} 等${items.length}个资源` : items[0]?.name

area({
  '/resource/order/prices': ({ user, body }) => ({
    prices: Object.fromEntries(ids(body.resourceids).map((id) => [id, unitPrice(id, user)])),
  }),

  '/resource/getitemsbyids': ({ body }) => ({
    maper: Object.fromEntries(ids(body.ids).map((id) => [id, resourceOf(id)])),
  }),

  '/resource/order/build': (call) => {
    const { items: entries } = call.body
    const id = newOrderId()
    try {
      const items = (Array.isArray(entries) ? entries : []).map((entry: Body) =>
        orderLine(entry, call.me, id),
      )
      return buildOrder(call, {
        id,
        optype: RESOURCE,
        title: titleOf(items) ?? '',
        usage: USAGE,
        items,
      })
    } catch (refusal) {
      releaseDays(id)
      throw refusal
    }
  },

  /** Changes one thing about one line. */
  '/user/order/setattchs': (call) => {
    const { itemid, remarks, medias, kefu } = call.body
    const line = ownOrder(call).items.find(({ id }) => id === number(itemid))
    const needs = line?.attchs ?? refuse('该订单无需补充信息')
    if (remarks) {
      const values = remarks as Body
      needs.remarks = needs.remarks?.map((row) => ({ ...row, val: text(values[row.key]) }))
    } else if (Array.isArray(medias)) {
      if (needs.medias?.status === 1) refuse('素材已通过审核,无法修改')
      const media = medias.map(text)
      if (!media.length || !media.every((path) => db.files.has(path))) refuse('请上传素材')
      needs.medias = { status: 0, media }
    } else {
      const { wx } = (kefu ?? {}) as Body
      needs.kefu = CONTACTS[USAGE]!.find((contact) => contact.wx === wx) ?? refuse('请选择客服')
    }
  },
})

const materials = () =>
  findOrders(({ optype }) => optype === RESOURCE)
    .flatMap(({ items }) => items)
    .filter(({ attchs }) => attchs?.medias)

addDesk('materials', {
  title: '投放素材',
  rows: () =>
    materials().map(({ id, name, attchs }) => ({
      id: id!,
      text: `${name} · ${attchs!.medias!.status ? '已通过' : '待审核'}`,
      actions: attchs!.medias!.status ? [] : ['通过'],
    })),
  actions: {
    通过: ({ id }) => {
      const found = materials().find((line) => line.id === Number(id))
      if (found) found.attchs!.medias!.status = 1
    },
  },
})
