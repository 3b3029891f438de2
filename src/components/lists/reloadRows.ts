import { MOST_ROWS } from '@/libs/constants'
import type { PagingArgs, RowList } from '@/state/loads'

/** Loads a list anew with as many rows as are there, so that it stays where it was. */
export const reloadRows = <Row extends object, Args extends PagingArgs>(
  list: RowList<Row, Args>,
  args: Args,
) =>
  list.load({ ...args, limit: Math.min(Math.max(list.rows.length, args.limit ?? 20), MOST_ROWS) })
