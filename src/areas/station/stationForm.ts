import type { Station } from '@/state/userRecord'

/** What somebody fills in to have a fan station certified. */
export interface StationForm {
  star: string
  starid: number
  name: string
  /** By the table `stationType`. */
  pftype: number
  /** The station's page on that platform. */
  weibo: string
  /** Screenshot of it: on the phone, or stored already. */
  thumb: { path: string; size: number } | null
}

export const emptyForm = (): StationForm => ({
  star: '',
  starid: 0,
  name: '',
  pftype: 1,
  weibo: '',
  thumb: null,
})

/** The papers have a link for each platform. */
const LINKS = ['weibo', 'tieba', 'douyin', 'qqbuluo'] as const

/** The form of a station that was applied for before. */
export function formOf({ attchs, star, starid, name, pftype, weibo }: Station): StationForm {
  const { thumb } = attchs
  return {
    star: attchs.star || star,
    starid: attchs.starid || starid,
    name,
    pftype,
    weibo: attchs[LINKS[pftype]!]?.link || weibo,
    thumb: thumb ? { path: thumb, size: 0 } : null,
  }
}
