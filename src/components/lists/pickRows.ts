import type { RowList } from '@/state/loads'

/**
 * Some rows of a list that the service can't filter. `most` is the number of rows after which no further page is
 * loaded.
 */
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
