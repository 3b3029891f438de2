import type { RowList } from '@/state/loads'

/** Filters a list on the phone, where the service can't do it. No further page is loaded once `most` rows match. */
export const pickRows = <Row extends object, Args extends object>(
  list: RowList<Row, Args>,
  isWanted: (row: Row) => boolean,
  most = Infinity,
): RowList<Row, Args> => ({
  get rows() {
    return list.rows.filter(isWanted)
  },
  get paging() {
    const { paging } = list
    return { ...paging, ended: paging.ended || this.rows.length >= most }
  },
  load: list.load,
})
