import type { OrderRecord } from '@/areas/order/orderRecord'
import { APIPATH } from '@/libs/config'
import { call, write } from '@/libs/core'
import type { ServiceContact } from '../configSrv'
import type { PagingArgs } from '../defineModule'
import { definePart } from '../part'
import type { Recommendation } from '../userRecord'

export interface OrderFilter {
  query?: string
  status?: number
  /** One kind or several with "," between; 0 or nothing for all. */
  optype?: string | number
}

/** What the buyer tells about a line of an order. */
export interface OrderAnswer {
  /** Values by the key of their question. */
  remarks?: Record<string, string>
  /** Paths of the material that was uploaded. */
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
    /** What is recommended after a payment. */
    recomends: [] as Recommendation[],
  }),
  {
    /**
     * Lists orders. Old ones lie in an archive, which begins where the recent ones end. Each part goes
     * on behind the rows that are held of it, so that an order deleted meanwhile hides no other.
     */
    loadOrder(args: OrderFilter & PagingArgs): Promise<number | false> {
      return this.loadRows('orders', APIPATH.user_order, args, {
        parts(held) {
          const old = held.filter(({ issegs }) => Number(issegs)).length
          const archive = { issegs: 1, start: old }
          return old ? [archive] : [{ issegs: 0, start: held.length }, archive]
        },
      })
    },

    /** Puts a fresh record in the place of the order that it is about. */
    setOrder(order: OrderRecord) {
      this.orders = this.orders.map((row) => (row.id === order.id ? order : row))
    },

    doDeleteOrder({ id }: { id: number }) {
      this.orders = this.orders.filter((order) => order.id !== id)
    },

    /** Changes what an answer has, and leaves everything else about the line as it is. */
    orderAttchs(answer: OrderLinePlace & OrderAnswer) {
      const unchanged = { remarks: null, medias: null, kefu: null }
      return write(APIPATH.user_orderattchs, { ...unchanged, ...answer })
    },

    async loadRecomends(order: { optype: number; starid: number }): Promise<boolean> {
      const reply = await call<{ list: Recommendation[] }>(APIPATH.recomend_list, order)
      if (reply) this.initSet({ recomends: reply.list ?? [] })
      return !!reply
    },
  },
)
