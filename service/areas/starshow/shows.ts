import type { ShowStar, TalentShow } from '@/areas/starshow/starshowSrv'
import { records } from '../../core/db'
import { findStars, starOf } from '../star/stars'

/** The talent shows, and who takes part in them. Nobody takes part in two. */

interface Show {
  id: number
  name: string
  /** Ids of the contestants. */
  starids: number[]
}

const SHOWS: readonly (readonly [name: string, first: number, last: number])[] = [
  ['星河练习生', 1, 14],
  ['夏日新声', 15, 26],
  ['舞台之上', 27, 35],
]

export const shows = records(() => ({
  list: [
    ...SHOWS.map(([name, first, last], index): Show => ({
      id: 11 + index,
      name,
      starids: findStars()
        .map(({ id }) => id)
        .filter((id) => id >= first && id <= last),
    })),
    // Its contestants are not known yet.
    { id: 14, name: '逐光少年', starids: [] },
  ],
}))

/** A star as the pages about stars show it. */
export function showStar(starid: number): ShowStar {
  const { star, avatar } = starOf(starid)
  return { starid, star, avatar }
}

/** The name of a show as a picture. */
export const iconOf = ({ name }: Show) => `/upfile/title/${encodeURIComponent(name)}.svg`

export const showOf = (starid: number) => shows.list.find(({ starids }) => starids.includes(starid))

/** The talent shows with their contestants, as the app gets them. */
export const talentShows = (): TalentShow[] =>
  shows.list.map((show) => {
    const icon = iconOf(show)
    const { id, name, starids } = show
    return { id, name, icon, gicon: `${icon}?grey`, stars: starids.map(showStar) }
  })
