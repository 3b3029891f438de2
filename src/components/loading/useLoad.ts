import { computed, ref, shallowRef, type ComputedRef, type Ref, type ShallowRef } from 'vue'
import { BUSY, loadQuietly, showToast } from '@/libs/core'

/** What a load gives once it has succeeded. */
export type Answer<Item> = Promise<Item | null | undefined | false>

export interface Loaded<Item extends object> {
  record: Readonly<ShallowRef<Item | undefined>>
  state: ComputedRef<'loading' | 'failed' | 'ready'>
  /** The words in which the service refused it. */
  refusal: Readonly<Ref<string | undefined>>
  /** Loads it anew; what is shown stays meanwhile, and when no answer comes. */
  load: () => Promise<void>
  /** Shows something else, or nothing; an answer on its way is older than that. */
  show: (item?: Item) => void
}

/**
 * What a component loads by itself: the newest answer wins, and a failure is told once, in its place.
 *
 *     const { record, state, refusal, load } = useLoad(() => starshowSrv.getMonthly(args))
 *     void load()
 *
 *     <LoadFailed v-else-if="state === 'failed'" :refusal="refusal" @retry="load" />
 */
export function useLoad<Item extends object>(find: () => Answer<Item>): Loaded<Item> {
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
    // Who has gone needs no answer: the page is drawn anew, or waits for a new sign-in.
    if (mine !== asked || answer.isGone) return
    if (answer.found) return show(answer.found)
    failed.value = true
    refusal.value = answer.refusal
    // What one may see no more goes; what only could not be loaded anew stays.
    if (refusal.value) record.value = undefined
    else if (record.value) showToast(BUSY)
  }

  const state = computed(() => (record.value ? 'ready' : failed.value ? 'failed' : 'loading'))
  return { record, state, refusal, load, show }
}
