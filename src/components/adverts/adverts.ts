import { shallowRef } from 'vue'
import { useBusy } from '@/components/useBusy'
import { APIPATH } from '@/libs/config'
import { ask, isLogin, openWebpage, succeeded } from '@/libs/core'
import { onShow } from '@/platform/pages'
import type { Advert } from '@/state/userSrv'

/**
 * The adverts of a place: 1 splash, 3 home carousel, 4 home banner, 5 second-hand market, 6 official mall.
 * False when they don't come.
 */
export async function ads(ostype: number): Promise<Advert[] | false> {
  const reply = await ask<{ ads: Advert[] }>(APIPATH.ads_lists, { ostype }, { told: true })
  return succeeded(reply) && (reply.ads ?? [])
}

/** Loads something that nobody misses: what does not come is asked for again each time the page is shown. */
export function loadUntil(isThere: () => boolean, load: () => Promise<unknown>) {
  const { run } = useBusy()
  const look = () => void run(async () => isThere() || load())
  look()
  onShow(look)
}

/** The adverts of a place, for a page that shows them; none when they don't come, and until then nothing. */
export function useAdverts(ostype: number) {
  const adverts = shallowRef<Advert[]>()
  let came = false
  loadUntil(
    () => came,
    async () => {
      const found = await ads(ostype)
      came = !!found
      adverts.value = found || []
    },
  )
  return adverts
}

/** Follows an advert; some are for signed-in users only. */
export function openAdvert({ link, title, isinner, issignin }: Advert) {
  if (!issignin || isLogin()) openWebpage(link, title, isinner)
}
