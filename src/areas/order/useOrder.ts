import { ref, shallowRef } from 'vue'
import { useBusy } from '@/components/useBusy'
import { useLeave } from '@/components/useLeave'
import { getToken, goBackDefault, isLogin, showToast } from '@/libs/core'
import { useEvent } from '@/platform/events'
import { onLoad, onShow, usePage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import type { OrderRecord } from './orderRecord'
import { doDelete, myOrder } from './orderService'

/**
 * The order that an order page is about, by the `id` and `issegs` of its address. It is read again
 * each time the page comes to the front: it may have been paid meanwhile.
 */
export function useOrder() {
  const { query } = usePage()
  const userSrv = useUserSrv()
  const leave = useLeave()
  const { busy: deleting, run } = useBusy()
  const order = shallowRef<OrderRecord>()
  const failed = ref(false)
  const place = { id: Number(query.id), issegs: parseInt(query.issegs ?? '') || 0 }
  let asked = 0

  /** Reads the order anew; the one that is shown stays when that fails. */
  async function load() {
    const mine = ++asked
    failed.value = false
    const found = await myOrder(place)
    if (mine !== asked) return
    failed.value = !found
    if (!found) return
    order.value = found
    userSrv.setOrder(found)
  }

  /** Shows what the service has changed, here and in the list; an answer on its way is older. */
  function change(fields: Partial<OrderRecord>) {
    if (!order.value) return
    asked++
    order.value = { ...order.value, ...fields }
    userSrv.setOrder(order.value)
  }

  onLoad(() => {
    if (isLogin() && !query.id) goBackDefault()
  })
  onShow(() => {
    if (getToken() && query.id) void load()
    else failed.value = true
  })
  useEvent('onOrderPaid', () => void (order.value && load()))
  useEvent('onUserOffline', () => {
    asked++
    order.value = undefined
    failed.value = true
  })

  /** Deletes the order and leaves the page; until then a second tap does nothing. */
  const remove = () =>
    run(async () => {
      const { id, userid } = order.value!
      if (!(await doDelete({ s: `${id};${userid};${place.issegs};` }))) return
      showToast('订单删除成功')
      userSrv.doDeleteOrder({ id })
      await leave(1000)
    })

  return {
    order,
    failed,
    load,
    change,
    retry: () => void (isLogin() && load()),
    remove,
    deleting,
  }
}
