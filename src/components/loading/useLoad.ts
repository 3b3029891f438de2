import { computed, ref, shallowRef, type ComputedRef, type Ref, type ShallowRef } from 'vue'
import { BUSY, loadQuietly, showToast, type Quietly } from '@/libs/core'

/** Result of a load function. Falsy if there is nothing to show. */
export type Answer<Item> = Promise<Item | null | undefined | false>

export interface Loaded<Item extends object> {
  record: Readonly<ShallowRef<Item | undefined>>
  state: ComputedRef<'loading' | 'failed' | 'ready'>
  /** Reason why the service refused the request. */
  refusal: Readonly<Ref<string | undefined>>
  /** Loads or reloads the record. The old one stays visible meanwhile, and also after a failure. */
  load: () => Promise<void>
  /** Replaces or removes the record. Discards the response of a pending request, as it is older. */
  show: (item?: Item) => void
}

/**
 * Loads a record for a component. Only the response to the latest request counts. A failure is shown in place of the
 * record. After an `await`, run requests in `quietly`, as in `loadQuietly`.
 *
 *     const { record, state, refusal, load } = useLoad(() => starshowSrv.getMonthly(args))
 *     void load()
 *
 *     <LoadFailed v-else-if="state === 'failed'" :refusal="refusal" @retry="load" />
 */
export function useLoad<Item extends object>(
  find: (quietly: Quietly) => Answer<Item>,
): Loaded<Item> {
  const record = shallowRef<Item>()
  const failed = ref(false)
  const refusal = ref<string>()
  let asked = 0

  function show(item?: Item) {
    asked++
    record.value = item
  }

  async function load() {
    const mine = ++asked
    failed.value = false
    const answer = await loadQuietly(find)
    // After a sign-out, the page is rendered again, or waits for the next sign-in.
    if (mine !== asked || answer.isSignedOut) return
    if (answer.found) return show(answer.found)
    failed.value = true
    refusal.value = answer.refusal
    if (answer.isClosed) record.value = undefined
    else if (record.value) showToast(refusal.value ?? BUSY)
  }

  const state = computed(() => (record.value ? 'ready' : failed.value ? 'failed' : 'loading'))
  return { record, state, refusal, load, show }
}
