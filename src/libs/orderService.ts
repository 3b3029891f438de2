import type { Advert } from '@/state/userSrv'
import { APIPATH } from './config'
import { ask, succeeded } from './core'

/** Service calls about orders and what many areas share. */

/** The adverts of a place: 1 splash, 3 home carousel, 4 home banner. False when they don't come. */
export async function ads(ostype: number): Promise<Advert[] | false> {
  const reply = await ask<{ ads: Advert[] }>(APIPATH.ads_lists, { ostype })
  return succeeded(reply) && (reply.ads ?? [])
}
