import { APIPATH } from '@/libs/config'
import { submit } from '@/libs/core'
import { defineModule } from '@/state/defineModule'
import type { Likeable } from './posted'

interface Liked {
  id: number
  userid: number
  likes: number
  islike?: number
}

/** Likes of pictures and comments. */
export const useLikeSrv = defineModule('likeSrv', () => ({}), {
  /** Adds or removes a like. Returns the new number of likes and whether the user's like counts. */
  async doLike(reftype: Likeable, { id, userid, islike }: Liked, starid: number) {
    const path = APIPATH.starv2_likedolike
    const body = { reftype, id, starid, userid }
    const reply = await submit<{ stats: Pick<Liked, 'likes' | 'islike'> }>(path, body, {
      from: islike,
    })
    return reply?.stats
  },
})
