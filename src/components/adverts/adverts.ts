import { shallowRef } from 'vue'
import { loadUntil } from '@/components/loading/loadUntil'
import { APIPATH } from '@/libs/config'
import { ask, isLogin, openWebpage, succeeded } from '@/libs/core'
import type { Advert } from '@/state/userRecord'

/**
 * The adverts of a place: 1 splash, 3 home carousel, 4 home banner, 5 second-hand market, 6 official mall.
 * False when they don't come.
 */
export async function ads(ostype: number): Promise<Advert[] | false> {
  const reply = await ask<{ ads: Advert[] }>(
    APIPATH.ads_lists,
    { ostype },
    { handlesFailure: true },
  )
  return succeeded(reply) && (reply.ads ?? [])
}

/** The adverts of a place, for a page that shows them; none when they don't come, and until then nothing. */
export function useAdverts(ostype: number) {
  const adverts = shallowRef<Advert[]>()
  loadUntil(async () => {
    const found = await ads(ostype)
    adverts.value = found || []
    return found
  })
  return adverts
}

/** Follows an advert; some are for signed-in users only. */
export function openAdvert({ link, title, isinner, issignin }: Advert) {
  if (!issignin || isLogin()) openWebpage(link, title, isinner)
}
