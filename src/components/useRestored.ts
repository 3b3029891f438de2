import { shallowRef, watch, type MaybeRef, type Ref } from 'vue'
import { usePage, type Page } from '@/platform/pages'
import { pageValues, setPageValue } from '@/platform/storage'
import { useUserSrv } from '@/state/userSrv'

const keyOn = ({ route }: Page, name: string) =>
  // After a reload, pages that don't need a user open before the user is known.
  route.needs ? `${name} ${useUserSrv().mine.id}` : name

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
  const key = keyOn(page, name)
  const stored = pageValues(page.depth)
  if (key in stored) held.value = stored[key] as Value
  function keep() {
    // A sign-out resets the state modules, the user first. The same user may return to this page, so their value stays.
    const hasLeft = page.closed || keyOn(page, name) !== key
    if (!hasLeft) setPageValue(page.depth, key, held.value)
  }
  // Fields change a part of the value.
  watch(held, keep, { immediate: true, deep: true, flush: 'sync' })
  return held
}

/**
 * Changes a restored value of the page below, for a choice that the user makes above it. After a reload, that page is
 * rendered only when the user returns, so it can't receive an event. Nothing is stored for a page without this value.
 */
export function setRestored(page: Page | undefined, name: string, value: unknown) {
  if (!page) return
  const key = keyOn(page, name)
  if (key in pageValues(page.depth)) setPageValue(page.depth, key, value)
}
