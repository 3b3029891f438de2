import type { PagingArgs, RowList } from '@/state/loads'

/** Reloads as many rows as the list has, so that the user keeps their position. */
export const reloadRows = <Row extends object, Args extends PagingArgs>(
  list: RowList<Row, Args>,
  args: Args,
) => list.load({ ...args, limit: Math.max(list.rows.length, args.limit ?? 20) })
