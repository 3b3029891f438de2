import { parseList } from '@/libs/core'
import type { Query } from '@/platform/pages'
import type { ResourceFilter } from './resSrv'

/** What a list of placements is asked for, and how it stands in an address. */

export const allResources = (): ResourceFilter => ({
  query: '',
  region: 0,
  citys: [],
  type: [],
  minprice: '',
  maxprice: '',
  isgysite: 0,
})

/** The filter with which a list page opens. */
export function filterOfQuery({ s = '', type, types, citys, region }: Query): ResourceFilter {
  return {
    ...allResources(),
    query: s,
    region: Number(region) || 0,
    citys: parseList(citys),
    type: type ? [type] : parseList(types),
  }
}

/** The query that opens a list page with these cities and types. A region alone filters nothing. */
export const queryOfFilter = ({ region, citys, type }: ResourceFilter) => ({
  ...(citys.length && { citys: JSON.stringify(citys), region }),
  ...(type.length && { types: JSON.stringify(type) }),
})
