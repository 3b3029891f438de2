import { watch } from 'vue'
import { useRecord } from '@/components/useRecord'
import { getToken, isLogin } from '@/libs/core'
import { useEvent } from '@/platform/events'
import { onLoad, usePage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import { myOrder } from './orderService'

/**
 * The order that an order page is about, by the `id` and `issegs` of its address. It is read again
 * each time the page comes to the front: it may have been paid meanwhile. `<OrderPage :of>` draws it.
 */
export function useOrder() {
  const issegs = parseInt(usePage().query.issegs ?? '') || 0
  const userSrv = useUserSrv()
  const { load, ...order } = useRecord(async (id) => !!getToken() && myOrder({ id, issegs }))
  const { record } = order

  watch(record, (fresh) => fresh && userSrv.setOrder(fresh))
  onLoad(() => void isLogin())
  useEvent('onOrderPaid', () => void (record.value && load()))

  return {
    ...order,
    /** 1 for an order of the archive. The service finds it only with this, so it goes along everywhere. */
    issegs,
    /** Also for the retry: who is signed out is led to the sign-in. */
    load: async () => void (isLogin() && (await load())),
  }
}

export type OpenOrder = ReturnType<typeof useOrder>
