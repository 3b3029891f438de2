import { reactive } from 'vue'
import { Rows, type PagingArgs, type RowOptions } from '@/state/loads'

/**
 * Returns a list that only this page needs, such as the comments on a record:
 *
 *     const comments = useRows<Thread, { billid: number }>(APIPATH.bills_comments)
 *     <RefreshList v-slot="{ row }" :of="comments" :args="{ billid }">
 *
 * `first` are rows that the page already has. The next page of the list follows them.
 */
export function useRows<Row extends object, Filter extends object = object>(
  path: string,
  options?: RowOptions<Row>,
  first: Row[] = [],
) {
  const shelf = reactive({ rows: first }) as { rows: Row[] }
  const rows = new Rows(shelf)
  const load = (args: Filter & PagingArgs) => rows.load(path, args, options)
  /** Removes rows that the user has deleted. */
  const remove = (isGone: (row: Row) => boolean) =>
    void (shelf.rows = shelf.rows.filter((row) => !isGone(row)))
  return Object.assign(rows.list(load), { remove })
}
