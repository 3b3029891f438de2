import { area, text } from '../../core/area'

/** The search through everything: each area finds its own things. */

type Kind = 'resource' | 'custom' | 'market' | 'skill' | 'idols' | 'small'

const MOST = 6
const searches = new Map<Kind, (query: string) => object[]>()

/** Hands in how an area searches for its kind of things; an empty query finds all of them. */
export const addSearch = (kind: Kind, search: (query: string) => object[]) =>
  void searches.set(kind, search)

area({
  '/gsearch': ({ body }) => {
    const query = text(body.query).trim()
    const found = [...searches].map(([kind, search]) => [kind, search(query).slice(0, MOST)])
    return { list: Object.fromEntries(found) }
  },
})
