import type { ShowStar, TalentShow } from '@/areas/starshow/starshowSrv'
import { records } from '../../core/db'
import { findStars, starOf } from '../star/stars'

/** Talent shows and their contestants. A star takes part in one show at most. */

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
    // The contestants have not been announced yet.
    { id: 14, name: '逐光少年', starids: [] },
  ],
}))

/** Short form of a star, for lists. */
export function showStar(starid: number): ShowStar {
  const { star, avatar } = starOf(starid)
  return { starid, star, avatar }
}

/** Path of a picture with the name of the show. */
export const iconOf = ({ name }: Show) => `/upfile/title/${encodeURIComponent(name)}.svg`

export const showOf = (starid: number) => shows.list.find(({ starids }) => starids.includes(starid))

/** Talent shows with their contestants, as sent to the app. */
export const talentShows = (): TalentShow[] =>
  shows.list.map((show) => {
    const icon = iconOf(show)
    const { id, name, starids } = show
    return { id, name, icon, gicon: `${icon}?grey`, stars: starids.map(showStar) }
  })
