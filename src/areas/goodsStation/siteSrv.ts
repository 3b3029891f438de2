import { APIPATH } from '@/libs/config'
import { parseAttachments, write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { SentItem } from './kmallService'
import { itemsOf, type Inbound, type Shipment, type StationOrder } from './siteRecord'

const fail = '网络抖动了一下,请重试哟...'

/** The user's orders of the goods station. */
export const useSiteSrv = defineModule(
  'siteSrv',
  () => ({ lists: [] as StationOrder[], logistics: [] as Shipment[] }),
  {
    loadOrder(args: PagingArgs = {}) {
      return this.loadRows('lists', APIPATH.khsite_orders, args, { fail })
    },

    loadLogistics(args: { orderid: number; query: string } & PagingArgs) {
      return this.loadRows('logistics', APIPATH.khsite_logistics, args, { fail })
    },

    /** Updates fields of a listed order. */
    change(orderid: number, fields: Partial<StationOrder>) {
      this.lists = this.lists.map((row) => (row.orderid === orderid ? { ...row, ...fields } : row))
    },

    /** Saves the packing instructions of an order. */
    async doRemark(requirements: { orderid: number; remark: string }): Promise<boolean> {
      const isSaved = await write(APIPATH.khsite_remark, requirements, { fail })
      if (isSaved) this.change(requirements.orderid, { remark: requirements.remark })
      return isSaved
    },

    /** Adds or replaces an item that the service has saved. */
    doitems(orderid: number, { logistics, ...sent }: SentItem) {
      const order = this.lists.find((row) => row.orderid === orderid)
      if (!order) return
      const item = { ...sent, logistics: parseAttachments(logistics) as Inbound }
      const items = itemsOf(order)
      const isNew = !items.some(({ id }) => id === item.id)
      this.change(orderid, {
        items: isNew ? [...items, item] : items.map((row) => (row.id === item.id ? item : row)),
      })
    },
  },
)
