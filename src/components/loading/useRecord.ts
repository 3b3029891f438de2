import {
  computed,
  reactive,
  ref,
  shallowRef,
  type ComputedRef,
  type Ref,
  type ShallowRef,
} from 'vue'
import { BUSY, hear, showToast } from '@/libs/core'
import { onLoad, onShow, usePage } from '@/platform/pages'

/** What `<RecordPage :of>` draws. */
export interface PageRecord<Item extends object> {
  record: Readonly<ShallowRef<Item | undefined>>
  state: ComputedRef<'loading' | 'failed' | 'ready'>
  /** The words in which the service refused it. */
  refusal?: Readonly<Ref<string | undefined>>
  /** Loads it anew; what is shown stays meanwhile, and when no answer comes. */
  load: () => Promise<void>
  /** Shows what has changed; an answer on its way is older than that. */
  change: (fields: Partial<Item>) => void
}

type Answer<Item> = Promise<Item | null | undefined | false>

interface Options {
  /** Off where the record must not change under the person's hands when the page comes back to the front. */
  reload?: boolean
}

/** A form page: the record can be typed into, so it is loaded once. */
interface FormOptions<Item> {
  /** What the form of a new one begins with, on a page without an `id`. */
  blank: () => Item
}

/**
 * The record of a page about one thing. It lives in the page, so that two pages of one kind can lie on top
 * of each other. It is loaded by the `id` of the page's address, and again each time the page comes to the
 * front; a page that is opened without one goes back.
 *
 *     const goods = useRecord((id) => goodsDetail({ id }))
 *     const { record, change } = goods
 *
 *     <RecordPage v-slot="{ record }" :of="goods"><h1>{{ record.title }}</h1></RecordPage>
 *
 * Where the address calls it otherwise, `by` names it, and it comes as the text that stands there. A page of
 * which there is only one has none (`by: null`). The page of a form gives a `blank` one.
 */
export function useRecord<Item extends object>(
  find: (id: number) => Answer<Item>,
  options?: Options | FormOptions<Item>,
): PageRecord<Item>
export function useRecord<Item extends object>(
  find: (key: string) => Answer<Item>,
  options: (Options | FormOptions<Item>) & { by: string },
): PageRecord<Item>
export function useRecord<Item extends object>(
  find: () => Answer<Item>,
  options: Options & { by: null },
): PageRecord<Item>
export function useRecord<Item extends object>(
  find: (key: never) => Answer<Item>,
  {
    by,
    blank,
    reload = !blank,
  }: Options & Partial<FormOptions<Item>> & { by?: string | null } = {},
): PageRecord<Item> {
  const { query, leave } = usePage()
  const key = by === null || (by ? query[by] !== '0' && query[by] : parseInt(query.id ?? ''))
  const record = shallowRef<Item>()
  const show = (found: Item) => (record.value = blank ? (reactive(found) as Item) : found)
  if (blank && !key) show(blank())
  const failed = ref(false)
  const refusal = ref<string>()
  let asked = 0

  async function load() {
    if (!key) return
    const mine = ++asked
    failed.value = false
    const answer = await hear(() => find(key as never))
    // The newest answer wins. Who has gone needs none: the page is drawn anew, or waits for a new sign-in.
    if (mine !== asked || answer.isGone) return
    if (answer.found) return void show(answer.found)
    failed.value = true
    refusal.value = answer.refusal
    // What one may see no more goes; what only could not be loaded anew stays.
    if (refusal.value) record.value = undefined
    else if (record.value) showToast(BUSY)
  }

  onLoad(() => {
    if (!key && !blank) void leave()
  })
  onShow(() => {
    if (reload || !record.value) void load()
  })

  return {
    record,
    state: computed(() => (record.value ? 'ready' : failed.value ? 'failed' : 'loading')),
    refusal,
    load,
    change(fields) {
      if (!record.value) return
      asked++
      record.value = { ...record.value, ...fields }
    },
  }
}
