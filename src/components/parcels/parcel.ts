import { TRACKING } from '@/libs/config'
import { openWebpage } from '@/libs/core'

/** A parcel on its way to somebody. */
export interface Parcel {
  /** Name of the courier. */
  express: string
  /** Number of the waybill. */
  trackno: string
  /** The courier's own page about it; most have none. */
  link?: string
  /** Where it has been, the newest first; with status 200 the courier has told. */
  datas?: { status: number | string; data: { context: string; time: string }[] } | null
}

/** Opens the page on which a parcel can be followed. */
export function trackParcel({ link, trackno }: Pick<Parcel, 'link' | 'trackno'>) {
  const nu = encodeURIComponent(trackno)
  const page = link && /^https?:\/\//.test(link) ? link : `${TRACKING}?nu=${nu}&_japp=1`
  openWebpage(page, '快递查询')
}
