import type { SearchHits } from '@/state/searchHits'
import { area, text } from '../../core/area'

/** The global search. Each area registers the search for its own records. */

const MOST = 6
const searches = new Map<string, (query: string) => object[]>()

/** Registers the search for one kind of records. An empty query must return all of them. */
export const addSearch = <Kind extends keyof SearchHits>(
  kind: Kind,
  search: (query: string) => SearchHits[Kind][],
) => void searches.set(kind, search)

area({
  '/gsearch': ({ body }) => {
    const query = text(body.query).trim()
    const found = [...searches].map(([kind, search]) => [kind, search(query).slice(0, MOST)])
    return { list: Object.fromEntries(found) }
  },
})
