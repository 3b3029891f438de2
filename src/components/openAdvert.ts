import { isLogin, openWebpage } from '@/libs/core'
import type { Advert } from '@/state/userSrv'

/** Follows an advert; some are for signed-in users only. */
export function openAdvert({ link, title, isinner, issignin }: Advert) {
  if (!issignin || isLogin()) openWebpage(link, title, isinner)
}
