import { shallowRef, watch, type MaybeRef, type Ref } from 'vue'
import { usePage } from '@/platform/pages'
import { pageValues, setPageValue } from '@/platform/storage'
import { useUserSrv } from '@/state/userSrv'

/**
 * Keeps a value of the page over a reload, because phones discard the app while the user is in another one. Takes the
 * initial value or a ref, and returns a ref:
 *
 *     const pay = useRestored('pay', takeStorage(Storage.onPay)).value
 *
 * The value is restored only until the page closes, and only for the same user if the page needs one.
 */
export function useRestored<Value>(name: string, value: MaybeRef<Value>): Ref<Value> {
  const { page } = usePage()
  const held = shallowRef(value) as Ref<Value>
  // After a reload, other pages open before the user is known.
  const key = page.route.needs ? `${name} ${useUserSrv().mine.id}` : name
  const stored = pageValues(page.depth)
  if (key in stored) held.value = stored[key] as Value
  const keep = () => page.closed || setPageValue(page.depth, key, held.value)
  watch(held, keep, { immediate: true, flush: 'sync' })
  return held
}
