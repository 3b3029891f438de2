import { reactive } from 'vue'
import { clone, loadQuietly, showToast } from '@/libs/core'
import { useEvent } from '@/platform/events'
import { onLoad, onShow, usePage } from '@/platform/pages'
import { mergeOtherChanges, type Edited } from './mergeOtherChanges'
import { useLoad, type Answer, type Loaded } from './useLoad'

/** What `<RecordPage :of>` draws. */
export interface PageRecord<Item extends object> extends Omit<Loaded<Item>, 'show'> {
  /** Shows what has changed; an answer on its way is older than that. */
  change: (fields: Partial<Item>) => void
}

interface Options {
  /** Off where the record must not change under the person's hands when the page comes back to the front. */
  reload?: boolean
}

/**
 * A form page: the record can be typed into, so it is loaded once. When the service has refused it, what somebody
 * else has changed meanwhile comes into the fields that nobody has touched here.
 */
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
  const { query, leave, inFront } = usePage()
  const key = by === null || (by ? query[by] !== '0' && query[by] : parseInt(query.id ?? ''))
  /** The form as it was opened. */
  let opened: Item
  const { show, ...loaded } = useLoad(async () => {
    const found = await find(key as never)
    if (!found || !blank) return found
    opened = clone(found)
    return reactive(found) as Item
  })
  const { record } = loaded
  if (blank && !key) show(reactive(blank()) as Item)

  const load = async () => void (key && (await loaded.load()))
  onLoad(() => {
    if (!key && !blank) void leave()
  })
  onShow(() => {
    if (reload || !record.value) void load()
  })

  useEvent('onRefused', async () => {
    const form: Edited | undefined = record.value
    if (!blank || form?.edits === undefined || !inFront()) return
    const { found } = await loadQuietly(() => find(key as never))
    if (found && inFront() && mergeOtherChanges<Edited>(form, opened, found)) {
      showToast('已更新他人的修改，请核对后再提交')
    }
  })

  return {
    ...loaded,
    load,
    change: (fields) => record.value && show({ ...record.value, ...fields }),
  }
}
