import { APIPATH } from '@/libs/config'
import { ask, succeeded } from '@/libs/core'
import type { Advert } from '@/state/userSrv'

/** The adverts of a place: 1 splash, 3 home carousel, 4 home banner. False when they don't come. */
export async function ads(ostype: number): Promise<Advert[] | false> {
  const reply = await ask<{ ads: Advert[] }>(APIPATH.ads_lists, { ostype })
  return succeeded(reply) && (reply.ads ?? [])
}
