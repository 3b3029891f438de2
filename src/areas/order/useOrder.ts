import { watch } from 'vue'
import { useBusy } from '@/components/useBusy'
import { useLeave } from '@/components/useLeave'
import { useRecord } from '@/components/useRecord'
import { getToken, isLogin, showToast } from '@/libs/core'
import { useEvent } from '@/platform/events'
import { onLoad, usePage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import { doDelete, myOrder } from './orderService'

/**
 * The order that an order page is about, by the `id` and `issegs` of its address. It is read again
 * each time the page comes to the front: it may have been paid meanwhile.
 */
export function useOrder() {
  const issegs = parseInt(usePage().query.issegs ?? '') || 0
  const userSrv = useUserSrv()
  const leave = useLeave()
  const { busy: deleting, run } = useBusy()
  const { load, ...order } = useRecord(async (id) => !!getToken() && myOrder({ id, issegs }))
  const { record } = order

  watch(record, (fresh) => fresh && userSrv.setOrder(fresh))
  onLoad(() => void isLogin())
  useEvent('onOrderPaid', () => void (record.value && load()))

  /** Deletes the order and leaves the page; until then a second tap does nothing. */
  const remove = () =>
    run(async () => {
      const { id, userid } = record.value!
      if (!(await doDelete({ s: `${id};${userid};${issegs};` }))) return
      showToast('订单删除成功')
      userSrv.doDeleteOrder({ id })
      await leave(1000)
    })

  return {
    ...order,
    /** Also for the retry: who is signed out is led to the sign-in. */
    load: async () => void (isLogin() && (await load())),
    remove,
    deleting,
  }
}
