import { parseList } from '@/libs/core'
import type { Query } from '@/platform/pages'
import type { CharityFilter } from './charityRecord'

/** Filter of a project list, and its form in a page URL. */

export const allProjects = (): CharityFilter => ({
  query: '',
  minprice: '',
  maxprice: '',
  region: [],
  gyobject: [],
  gyfeedback: [],
})

const idsIn = (text?: string) => parseList(text).map(Number).filter(Boolean)

/** Reads the filter from the query of a list page. */
export const filterOfQuery = ({
  minprice = '',
  maxprice = '',
  region,
  gyobject,
  gyfeedback,
}: Query): CharityFilter => ({
  ...allProjects(),
  minprice,
  maxprice,
  region: idsIn(region),
  gyobject: idsIn(gyobject),
  gyfeedback: idsIn(gyfeedback),
})

/** Returns the query that opens a list page with this filter. Empty fields are left out. */
export const queryOfFilter = ({ query: _, ...filter }: CharityFilter) =>
  Object.fromEntries(
    Object.entries(filter)
      .filter(([, chosen]) => chosen.length)
      .map(([name, chosen]) => [name, Array.isArray(chosen) ? JSON.stringify(chosen) : chosen]),
  )
