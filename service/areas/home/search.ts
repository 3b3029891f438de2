import type { SearchHits } from '@/state/searchHits'
import { area, text } from '../../core/area'

/** The search through everything: each area finds its own things. */

const MOST = 6
const searches = new Map<string, (query: string) => object[]>()

/** Hands in how an area searches for its kind of things; an empty query finds all of them. */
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
