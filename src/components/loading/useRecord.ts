import { reactive } from 'vue'
import { clone, loadQuietly, showToast, type Quietly } from '@/libs/core'
import { useEvent } from '@/platform/events'
import { onLoad, onShow, usePage } from '@/platform/pages'
import { mergeOtherChanges, type Edited } from './mergeOtherChanges'
import { useLoad, type Answer, type Loaded } from './useLoad'

/** Record and its state, for `<RecordPage :of>`. */
export interface PageRecord<Item extends object> extends Omit<Loaded<Item>, 'show'> {
  /** Updates fields of the record. Discards the response of a pending request, as it is older. */
  change: (fields: Partial<Item>) => void
}

interface Options {
  /**
   * Whether to reload each time the page is shown again. Set to false where the record must not change while the user
   * works with it.
   */
  reload?: boolean
}

/**
 * Options of a form page. The user edits the record, so it is loaded only once. If the service refuses the form because
 * another user has changed the record, those changes are merged into the fields that this user has not edited.
 */
interface FormOptions<Item> {
  /** Returns the initial values of a new record, for a page without an `id`. */
  blank: () => Item
}

/**
 * Loads the record of a page by the `id` in its address, and again each time the page is shown. Without an `id` the
 * page closes. The record belongs to the page, so two pages of the same kind can be open at once.
 *
 *     const goods = useRecord((id) => goodsDetail({ id }))
 *     const { record, change } = goods
 *
 *     <RecordPage v-slot="{ record }" :of="goods"><h1>{{ record.title }}</h1></RecordPage>
 *
 * `find` also gets `quietly`, for requests after an `await`: see `loadQuietly`.
 *
 * - `by`: name of another query parameter, which is passed on as text. `null` if the page needs none.
 * - `blank`: makes the page a form, also for new records.
 */
export function useRecord<Item extends object>(
  find: (id: number, quietly: Quietly) => Answer<Item>,
  options?: Options | FormOptions<Item>,
): PageRecord<Item>
export function useRecord<Item extends object>(
  find: (key: string, quietly: Quietly) => Answer<Item>,
  options: (Options | FormOptions<Item>) & { by: string },
): PageRecord<Item>
export function useRecord<Item extends object>(
  find: (key: unknown, quietly: Quietly) => Answer<Item>,
  options: Options & { by: null },
): PageRecord<Item>
export function useRecord<Item extends object>(
  find: (key: never, quietly: Quietly) => Answer<Item>,
  {
    by,
    blank,
    reload = !blank,
  }: Options & Partial<FormOptions<Item>> & { by?: string | null } = {},
): PageRecord<Item> {
  const { query, leave, inFront } = usePage()
  const key = by === null || (by ? query[by] !== '0' && query[by] : parseInt(query.id ?? ''))
  const ask = (quietly: Quietly) => find(key as never, quietly)
  /** Copy of the record as it was when the form was opened. */
  let opened: Item
  const { show, ...loaded } = useLoad(async (quietly) => {
    const found = await ask(quietly)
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
    const { found } = await loadQuietly(ask)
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
