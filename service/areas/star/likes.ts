import { POSTED, type Likeable } from '@/areas/star/posted'
import { area, number, refuse } from '../../core/area'
import { idOf, onAccountDeletion, records } from '../../core/db'
import { countDailyTask } from '../daily/dailyTasks'
import { pictureOf } from './pictures'

/** Likes for pictures and comments. */

/** Sample fans. Each of them likes some pictures. */
const FANS = ['小满', '一只栗子', '林夏应援站', '林夏的小行星', '阿柚', '北北', '青提', '阿海'].map(
  idOf,
)

const kept = records(() => ({
  /** Ids of the users who like an item, by `kind/id`. */
  likes: new Map<string, Set<number>>(
    Array.from({ length: 57 }, (_, index) => {
      const fans = FANS.filter((_fan, place) => (index * 7 + place * 5) % 11 < (index * 3) % 9)
      return [`${POSTED.PICTURE}/${6001 + index}`, new Set(fans)]
    }),
  ),
}))

const fansOf = (reftype: Likeable, id: number) =>
  kept.likes.get(`${reftype}/${id}`) ?? new Set<number>()

/** Number of likes, and whether this user is among them. */
export function likesOf(reftype: Likeable, id: number, userid = 0) {
  const fans = fansOf(reftype, id)
  return { likes: fans.size, islike: fans.has(userid) ? 1 : 0 }
}

onAccountDeletion(({ id }) => kept.likes.forEach((fans) => fans.delete(id)))

area({
  /** Adds or removes the user's like. */
  '/starv2/likes/dolike': ({ me, body }) => {
    const reftype = number(body.reftype)
    const id = number(body.id)
    if ((reftype !== POSTED.PICTURE && reftype !== POSTED.COMMENT) || !id) refuse('内容不存在')
    if (reftype === POSTED.PICTURE) pictureOf(id)
    const fans = fansOf(reftype, id)
    if (!fans.delete(me.id)) {
      fans.add(me.id)
      if (reftype === POSTED.PICTURE) countDailyTask(me.id, 'like')
    }
    kept.likes.set(`${reftype}/${id}`, fans)
    return { stats: likesOf(reftype, id, me.id) }
  },
})
