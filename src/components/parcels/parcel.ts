import { TRACKING } from '@/libs/config'
import { isWebAddress, openWebpage } from '@/libs/core'
import { openBrowser } from '@/platform/browser'

/** Parcel with its tracking data. */
export interface Parcel {
  /** Name of the courier. */
  express: string
  /** Tracking number. */
  trackno: string
  /** Tracking page of the courier. Most have none. */
  link?: string
  /** Tracking events, newest first. Only valid with status 200. */
  datas?: { status: number; data: { context: string; time: string }[] } | null
}

/** Opens the tracking page of a parcel. The courier's own page opens in the browser. */
export function trackParcel({ link, trackno }: Pick<Parcel, 'link' | 'trackno'>) {
  if (link && isWebAddress(link)) return openBrowser(link)
  openWebpage(`${TRACKING}?nu=${encodeURIComponent(trackno)}&_japp=1`, '快递查询')
}
