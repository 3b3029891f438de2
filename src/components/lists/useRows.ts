import { reactive } from 'vue'
import { Rows, type PagingArgs, type RowList, type RowOptions } from '@/state/loads'

/**
 * Returns a list that only this page needs, such as the comments on a record:
 *
 *     const comments = useRows<Thread, { billid: number }>(APIPATH.bills_comments)
 *     <RefreshList v-slot="{ row }" :of="comments" :args="{ billid }">
 */
export function useRows<Row extends object, Filter extends object = object>(
  path: string,
  options?: RowOptions<Row>,
): RowList<Row, Filter & PagingArgs> {
  const rows = new Rows(reactive({ rows: [] as Row[] }) as { rows: Row[] })
  return rows.list((args: Filter & PagingArgs) => rows.load(path, args, options))
}
