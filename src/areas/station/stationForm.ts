import { storedThumb, type Certification } from '@/components/people/certification'
import type { Station } from '@/state/userRecord'

/** The papers have a link for each platform. */
const LINKS = ['weibo', 'tieba', 'douyin', 'qqbuluo'] as const

/** The form of a station that was applied for before. */
export const formOf = (station: Station): Certification => {
  const { attchs, star, starid, name, pftype, weibo } = station
  return {
    star: attchs.star || star,
    starid: attchs.starid || starid,
    name,
    platform: pftype,
    link: attchs[LINKS[pftype]!]?.link || weibo,
    thumb: storedThumb(attchs.thumb),
  }
}
