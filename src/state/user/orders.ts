import type { OrderRecord } from '@/areas/order/orderRecord'
import { APIPATH } from '@/libs/config'
import { call, write } from '@/libs/core'
import type { ServiceContact } from '../configSrv'
import type { PagingArgs } from '../defineModule'
import { keyOf } from '../loads'
import { definePart } from '../part'
import type { Recommendation } from '../userRecord'

export interface OrderFilter {
  query?: string
  status?: number
  /** One or several kinds, separated by commas. 0 or undefined means all. */
  optype?: string | number
}

/** Details that the buyer adds to a line of an order. */
export interface OrderAnswer {
  /** Values by the key of their question. */
  remarks?: Record<string, string>
  /** Paths of uploaded files. */
  medias?: string[]
  kefu?: ServiceContact
}

interface OrderLinePlace {
  id: number
  issegs: number
  itemid: number
}

export const orders = definePart(
  () => ({
    orders: [] as OrderRecord[],
    /** Recommendations after a payment. */
    recomends: [] as Recommendation[],
  }),
  {
    /** Loads orders. The archive of old orders follows the recent ones. */
    loadOrder(args: OrderFilter & PagingArgs): Promise<number | false> {
      return this.loadRows('orders', APIPATH.user_order, args, {
        offsetField: 'start',
        hasArchive: true,
        shape: (order) => ({ ...order, items: order.items ?? [] }),
      })
    },

    /** Replaces an order in the list with its updated record. */
    setOrder(order: OrderRecord) {
      this.orders = this.orders.map((row) => (keyOf(row) === keyOf(order) ? order : row))
    },

    doDeleteOrder(order: Pick<OrderRecord, 'id' | 'issegs'>) {
      this.orders = this.orders.filter((row) => keyOf(row) !== keyOf(order))
    },

    /** Saves the given details of a line. Null leaves the others unchanged. */
    orderAttchs(answer: OrderLinePlace & OrderAnswer) {
      const unchanged = { remarks: null, medias: null, kefu: null }
      return write(APIPATH.user_orderattchs, { ...unchanged, ...answer })
    },

    async loadRecomends(order: { optype: number; starid: number }): Promise<boolean> {
      // The page can do without recommendations, so a failure stays silent.
      const options = { fail: false, handlesFailure: true } as const
      const reply = await call<{ list: Recommendation[] }>(APIPATH.recomend_list, order, options)
      if (reply) this.initSet({ recomends: reply.list ?? [] })
      return !!reply
    },
  },
)
