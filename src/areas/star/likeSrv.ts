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

/** Likes for pictures and for what is said about them. */
export const useLikeSrv = defineModule('likeSrv', () => ({}), {
  /** Likes something, or no longer. Gives how it stands by then. */
  async doLike(reftype: Likeable, { id, userid, islike }: Liked, starid: number) {
    const path = APIPATH.starv2_likedolike
    const body = { reftype, id, starid, userid }
    const reply = await submit<{ stats: Pick<Liked, 'likes' | 'islike'> }>(path, body, {
      from: islike,
    })
    return reply?.stats
  },
})
