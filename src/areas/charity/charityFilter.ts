import { parseList } from '@/libs/core'
import type { Query } from '@/platform/pages'
import type { CharityFilter } from './charityRecord'

/** What a list of projects is asked for, and how it stands in an address. */

export const allProjects = (): CharityFilter => ({
  query: '',
  minprice: '',
  maxprice: '',
  region: [],
  gyobject: [],
  gyfeedback: [],
})

const idsIn = (text?: string) => parseList(text).map(Number).filter(Boolean)

/** The filter with which a list page opens. */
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

/** The query that opens a list page with what was chosen. */
export const queryOfFilter = ({ query: _, ...filter }: CharityFilter) =>
  Object.fromEntries(
    Object.entries(filter)
      .filter(([, chosen]) => chosen.length)
      .map(([name, chosen]) => [name, Array.isArray(chosen) ? JSON.stringify(chosen) : chosen]),
  )
