import { shallowRef } from 'vue'
import { retryOnShow } from '@/components/loading/retryOnShow'
import { APIPATH } from '@/libs/config'
import { ask, isLogin, openWebpage, succeeded } from '@/libs/core'
import type { Advert } from '@/state/userRecord'

/**
 * Loads the adverts of a place: 1 splash, 3 home carousel, 4 home banner, 5 second-hand market, 6 official mall.
 * Returns false if the request fails.
 */
export async function ads(ostype: number): Promise<Advert[] | false> {
  const reply = await ask<{ ads: Advert[] }>(
    APIPATH.ads_lists,
    { ostype },
    { handlesFailure: true },
  )
  return succeeded(reply) && (reply.ads ?? [])
}

/** Loads the adverts of a place for a page. The list is undefined while loading and empty after a failure. */
export function useAdverts(ostype: number) {
  const adverts = shallowRef<Advert[]>()
  retryOnShow(async () => {
    const found = await ads(ostype)
    adverts.value = found || []
    return found
  })
  return adverts
}

/** Opens the link of an advert. Some adverts are for signed-in users only. */
export function openAdvert({ link, title, isinner, issignin }: Advert) {
  if (!issignin || isLogin()) openWebpage(link, title, isinner)
}
