import { TRACKING } from '@/libs/config'
import { isWebAddress, openWebpage } from '@/libs/core'
import { openBrowser } from '@/platform/browser'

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

/** Opens the page on which a parcel can be followed. The courier's own page opens in the browser. */
export function trackParcel({ link, trackno }: Pick<Parcel, 'link' | 'trackno'>) {
  if (link && isWebAddress(link)) return openBrowser(link)
  openWebpage(`${TRACKING}?nu=${encodeURIComponent(trackno)}&_japp=1`, '快递查询')
}
