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
  /** Likes something, or no longer; the record tells how it stands by then. */
  async doLike(reftype: 2 | 3, liked: Liked, starid: number) {
    const { id, userid } = liked
    const path = APIPATH.starv2_likedolike
    const reply = await submit<{ stats: Pick<Liked, 'likes' | 'islike'> }>(path, {
      ...{ reftype, id, starid, userid },
    })
    if (reply) Object.assign(liked, reply.stats)
  },
})
