import { watch } from 'vue'
import { useRecord } from '@/components/loading/useRecord'
import { useEvent } from '@/platform/events'
import { usePage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import { myOrder } from './orderService'

/**
 * The order that an order page is about, by the `id` and `issegs` of its address. It is read again
 * each time the page comes to the front: it may have been paid meanwhile. `<OrderPage :of>` draws it.
 */
export function useOrder() {
  const issegs = parseInt(usePage().query.issegs ?? '') || 0
  const userSrv = useUserSrv()
  const order = useRecord((id) => myOrder({ id, issegs }))
  const { record, load } = order

  watch(record, (fresh) => fresh && userSrv.setOrder(fresh))
  useEvent('onOrderPaid', () => void (record.value && load()))

  return {
    ...order,
    /** 1 for an order of the archive. The service finds it only with this, so it goes along everywhere. */
    issegs,
  }
}

export type OpenOrder = ReturnType<typeof useOrder>
