import { POSTED, type Hideable } from '@/areas/star/posted'
import { area, number, refuse } from '../../core/area'
import { onAccountDeletion, records } from '../../core/db'

/** Pictures and posts that users have hidden from their own lists. */

const kept = records(() => ({
  hidden: [] as { userid: number; reftype: Hideable; refid: number }[],
}))

/** Returns a function that tells whether the user has hidden a picture or an anonymous post. */
export function hiddenBy(
  userid: number | undefined,
  reftype: Hideable,
): (refid: number) => boolean {
  const own = kept.hidden.filter((row) => row.userid === userid && row.reftype === reftype)
  const ids = new Set(own.map(({ refid }) => refid))
  return (refid) => ids.has(refid)
}

onAccountDeletion(({ id }) => {
  kept.hidden = kept.hidden.filter(({ userid }) => userid !== id)
})

area({
  '/starv2/mine/dofilter': ({ me, body }) => {
    const reftype = number(body.reftype)
    const refid = number(body.refid)
    if ((reftype !== POSTED.PICTURE && reftype !== POSTED.FORUM) || !refid) refuse('内容不存在')
    if (!hiddenBy(me.id, reftype)(refid)) kept.hidden.push({ userid: me.id, reftype, refid })
  },
})
