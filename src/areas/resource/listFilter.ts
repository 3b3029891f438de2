import { parseList } from '@/libs/core'
import type { Query } from '@/platform/pages'
import type { ResourceFilter } from './resSrv'

/** Filter of a placement list, and its form in a page URL. */

export const allResources = (): ResourceFilter => ({
  query: '',
  region: 0,
  citys: [],
  type: [],
  minprice: '',
  maxprice: '',
  isgysite: 0,
})

/** Reads the filter from the query of a list page. */
export function filterOfQuery({ s = '', type, types, citys, region }: Query): ResourceFilter {
  return {
    ...allResources(),
    query: s,
    region: Number(region) || 0,
    citys: parseList(citys),
    type: type ? [type] : parseList(types),
  }
}

/** Returns the query that opens a list page with these cities and types. A region without cities filters nothing. */
export const queryOfFilter = ({ region, citys, type }: ResourceFilter) => ({
  ...(citys.length && { citys: JSON.stringify(citys), region }),
  ...(type.length && { types: JSON.stringify(type) }),
})
