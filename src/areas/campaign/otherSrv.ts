import type { PayChoice } from '@/areas/order/orderRecord'
import { placeOrder } from '@/areas/order/orderService'
import { APIPATH } from '@/libs/config'
import { call, write } from '@/libs/core'
import { defineModule } from '@/state/defineModule'
import type { ADOPT, SPONSOR } from './petRecord'
import type { WishForm } from './wishRecord'

/** Requests a refund (`status` 1), or withdraws the request (0). Staff decide about it. */
interface RefundRequest {
  id: number
  remark: string
  status: 0 | 1
}

interface WishOrder extends PayChoice, WishForm {
  amount: number
  /** Ids of the wish and its order, when the user pays a surcharge. */
  id?: number
  orderid?: number
}

interface PomeloOrder extends PayChoice {
  goodsid: number
  /** Number of portions. */
  nsize: number
  /** Id of the group that the purchase belongs to, or 0. */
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
  /** Only for food: the total quantity, and the items by their index in the list. */
  nsize?: number
  items?: Record<number, { name: string; nums: number; price: number }>
}

/** The wishing pool. */
interface WishStats {
  /** Number of wishes in the pool. */
  stats: number
  /** Price of a wish; 0 if it isn't known. */
  amount: number
  /** Texts of the latest wishes. */
  list: string[]
}

const fail = '网络抖动了一下,请重试哟...'

/** The wishing pool, the orders of the campaigns, and refund requests. */
export const useOtherSrv = defineModule(
  'otherSrv',
  (): WishStats => ({ stats: 0, amount: 0, list: [] }),
  {
    /** Loads the wishing pool. Returns whether that succeeded. */
    async loadStats(): Promise<boolean> {
      const reply = await call<Partial<WishStats>>(APIPATH.wishs_stats, {}, { fail })
      if (!reply) return false
      const { stats, amount, list } = reply
      this.initSet({ stats: stats ?? 0, amount: amount ?? this.amount, list: list ?? [] })
      return true
    },

    doRefunds: (request: RefundRequest) => write(APIPATH.user_order_refunds, request, { fail }),

    /** Orders a wish, or pays the surcharge of an existing one. */
    buildOrder: (order: WishOrder) => placeOrder(APIPATH.wishs_build, order),

    /** Sponsors a pet with food, or pays the deposit for its adoption. */
    petsOrder: (order: PetOrder) => placeOrder(APIPATH.pets_build, order),

    helpFarmersOrder: (order: PomeloOrder) => placeOrder(APIPATH.farm_build, order),
  },
  { shared: 'all' },
)
