import { APIPATH } from '@/libs/config'
import { ask, call, succeeded, write } from '@/libs/core'
import type { Station } from '@/state/userRecord'
import type { Proof } from './handoverProofs'

/** Requests about fan stations. `sid` is the id of the station. */

/** Numbers of subscribers and activities. */
export interface StationStats {
  subscribs: number
  activitys: number
}

export async function doSiteStats(body: {
  sid: number
}): Promise<StationStats | false | undefined> {
  const reply = await ask<{ stats?: StationStats }>(APIPATH.site_stats, body)
  return succeeded(reply) && reply.stats
}

/** Subscribes to a station (1) or unsubscribes (0). `refid` is the user id of the station's head. */
export const doSubscrib = (body: { status: 0 | 1; sid: number; refid: number }) =>
  write(APIPATH.site_subscrib, body)

export const doEditSite = (
  body: { sid: number } & Pick<Station, 'name' | 'avatar' | 'desc' | 'edits'>,
) => write(APIPATH.site_editinfo, body, { fail: '网络出现抖动,请重试' })

const fail = '网络发生异常，请稍后再试'

/** Finds a station by its exact name. The response has no `site` if there is none. */
export const findSite = (query: string) =>
  call<{ site?: Pick<Station, 'id' | 'name'> }>(
    APIPATH.site_query,
    { query },
    { fail, handlesFailure: true },
  )

/** Applies to become the head of a station. The body has the paths of the proofs. */
export const takeOverSite = (body: { sid: number } & Record<Proof, string>) =>
  write(APIPATH.site_swicher, body, { fail })
