import { storedThumb, type Certification } from '@/components/people/certification'
import type { Station } from '@/state/userRecord'

/** Attachments with the station's link, by the index of the platform. */
const LINKS = ['weibo', 'tieba', 'douyin', 'qqbuluo'] as const

/** Fills the form with an earlier application. */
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
