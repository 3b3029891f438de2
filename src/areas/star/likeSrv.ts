import { APIPATH } from '@/libs/config'
import { submit } from '@/libs/core'
import { defineModule } from '@/state/defineModule'

interface Liked {
  id: number
  userid: number
  likes: number
  islike?: number
}

/** Likes for pictures (2) and for what is said about them (3). */
export const useLikeSrv = defineModule('likeSrv', () => ({}), {
  /** Likes something, or no longer. Gives how it stands by then. */
  async doLike(reftype: 2 | 3, { id, userid, islike }: Liked, starid: number) {
    const path = APIPATH.starv2_likedolike
    const body = { reftype, id, starid, userid }
    const reply = await submit<{ stats: Pick<Liked, 'likes' | 'islike'> }>(path, body, {
      from: islike,
    })
    return reply?.stats
  },
})
