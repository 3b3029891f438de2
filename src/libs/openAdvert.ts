import type { Advert } from '@/state/userSrv'
import { isLogin, openWebpage } from './core'

/** Follows an advert; some are for signed-in users only. */
export function openAdvert({ link, title, isinner, issignin }: Advert) {
  if (!issignin || isLogin()) openWebpage(link, title, isinner)
}
