import type { PayChoice } from '@/areas/order/orderRecord'
import { placeOrder } from '@/areas/order/orderService'
import { APIPATH } from '@/libs/config'
import { call, write } from '@/libs/core'
import { defineModule } from '@/state/defineModule'
import type { ADOPT, SPONSOR } from './petRecord'
import type { WishForm } from './wishRecord'

/** Asks for a refund (1), or no longer (0); staff decide. */
interface RefundRequest {
  id: number
  remark: string
  status: 0 | 1
}

interface WishOrder extends PayChoice, WishForm {
  amount: number
  /** The wish and its order, when something is paid on top. */
  id?: number
  orderid?: number
}

interface PomeloOrder extends PayChoice {
  goodsid: number
  /** In portions. */
  nsize: number
  /** The group that they are bought in, or 0. */
  tuanid: number
  starid: number
}

interface PetOrder extends PayChoice {
  petid: number
  ostype: typeof SPONSOR | typeof ADOPT
  amount: number
  starid: number
  remark: string
  foodid: number
  /** The food, when a pet is sponsored: how much in all, and of what by its position. */
  nsize?: number
  items?: Record<number, { name: string; nums: number; price: number }>
}

/** The wishing pool. */
interface WishStats {
  /** How many wishes it has. */
  stats: number
  /** What a wish costs; 0 until it is known. */
  amount: number
  /** Texts of the latest wishes. */
  list: string[]
}

const fail = '网络抖动了一下,请重试哟...'

/** What campaigns and the mall have in common. */
export const useOtherSrv = defineModule(
  'otherSrv',
  (): WishStats => ({ stats: 0, amount: 0, list: [] }),
  {
    /** Gives whether it came. */
    async loadStats(): Promise<boolean> {
      const reply = await call<WishStats>(APIPATH.wishs_stats, {}, { fail })
      if (reply) this.initSet({ stats: reply.stats, amount: reply.amount, list: reply.list })
      return !!reply
    },

    doRefunds: (request: RefundRequest) => write(APIPATH.user_order_refunds, request, { fail }),

    /** Orders a wish, or what it costs on top. */
    buildOrder: (order: WishOrder) => placeOrder(APIPATH.wishs_build, order),

    /** Sponsors a pet with food, or pays the deposit with which it is adopted. */
    petsOrder: (order: PetOrder) => placeOrder(APIPATH.pets_build, order),

    helpFarmersOrder: (order: PomeloOrder) => placeOrder(APIPATH.farm_build, order),
  },
  { shared: 'all' },
)
