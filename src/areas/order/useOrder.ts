import { watch } from 'vue'
import { useRecord } from '@/components/loading/useRecord'
import { usePage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import { myOrder } from './orderService'

/**
 * The order of an order page, by `id` and `issegs` in the page's address. Reloads it whenever the page comes to the
 * front, because it may have been paid meanwhile. `<OrderPage :of>` displays it.
 */
export function useOrder() {
  const issegs = parseInt(usePage().query.issegs ?? '') || 0
  const userSrv = useUserSrv()
  const order = useRecord((id) => myOrder({ id, issegs }))
  watch(order.record, (fresh) => fresh && userSrv.setOrder(fresh))

  return {
    ...order,
    /**
     * 1 for an archived order. Every request about the order must contain it, otherwise the service doesn't find the
     * order.
     */
    issegs,
  }
}

export type OpenOrder = ReturnType<typeof useOrder>
