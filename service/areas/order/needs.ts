/*
 * Lets buyers complete the lines of their service orders and lets staff approve the uploaded
 * material. Both sides work on the same line records: an upload sets the status to 0, which makes
 * the approval appear on the desk, and approving sets it to 1, which locks the material.
 */
import { SERVICE_TOPICS } from '@/areas/order/orderRecord'
import { area, number, refuse, text, typedText, type Body } from '../../core/area'
import { CONTACTS } from '../../core/config'
import { db } from '../../core/db'
import { addDesk } from '../../core/operator'
import { findOrders, ownOrder } from './orders'

/** Buyers of placements and custom merchandise add remarks, material and a contact to the lines of their orders. */

area({
  /** Each request changes one of the three: remarks, material or contact. */
  '/user/order/setattchs': (call) => {
    const { itemid, remarks, medias, kefu } = call.body
    const order = ownOrder(call)
    const line = order.items.find(({ id }) => id === number(itemid))
    if (!line || !(order.optype in SERVICE_TOPICS)) refuse('该订单无需补充信息')
    const needs = (line.attchs ??= {})
    if (remarks) {
      const values = remarks as Body
      // Goes through the existing rows, so keys that the line doesn't ask for are ignored.
      needs.remarks = needs.remarks?.map((row) => ({ ...row, val: typedText(values[row.key]) }))
    } else if (Array.isArray(medias)) {
      if (needs.medias?.status === 1) refuse('素材已通过审核,无法修改')
      const media = medias.map(text)
      if (!media.length || !media.every((path) => db.files.has(path))) refuse('请上传素材')
      needs.medias = { status: 0, media }
    } else {
      const { wx } = (kefu ?? {}) as Body
      // Stores the configured contact and not the one sent, so a buyer can only choose from those
      // for this kind of order.
      needs.kefu =
        CONTACTS[SERVICE_TOPICS[order.optype]!]?.find((contact) => contact.wx === wx) ??
        refuse('请选择客服')
    }
  },
})

const materials = () =>
  findOrders(({ optype }) => optype in SERVICE_TOPICS)
    .flatMap(({ items }) => items)
    .filter(({ attchs }) => attchs?.medias)

addDesk('materials', {
  title: '订单素材',
  rows: () =>
    materials().map(({ id, name, attchs }) => ({
      id: id!,
      text: `${name} · ${attchs!.medias!.status ? '已通过' : '待审核'}`,
      actions: attchs!.medias!.status ? [] : ['通过'],
    })),
  actions: {
    通过: ({ id }) => {
      // Searches again, because the list that staff saw may be out of date.
      const found = materials().find((line) => line.id === Number(id))
      if (found) found.attchs!.medias!.status = 1
    },
  },
})
