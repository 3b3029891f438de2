import type { Friend } from '@/areas/star/minev2Srv'
import type { FanProfile } from '@/areas/star/starIdxSrv'
import { area, number, page, refuse } from '../../core/area'
import { db, onGone, records } from '../../core/db'
import { mottoOf } from '../user/profiles'
import { likesFor } from './fans'
import { joinedBy } from './stars'
import { isWriter } from './writers'

/** Who follows whom. */

const kept = records(() => ({
  /** The newest first. */
  follows: [
    [10086201, 10086205],
    [10086201, 10086202],
    [10086202, 10086201],
    [10086202, 10086203],
  ].map(([userid, touserid]) => ({ userid: userid!, touserid: touserid! })),
}))

const known = (userid: number) => db.users.find(({ id }) => id === userid)

export const followedBy = (id: number) => kept.follows.filter(({ userid }) => userid === id)
export const followersOf = (id: number) => kept.follows.filter(({ touserid }) => touserid === id)

onGone(({ id }) => {
  kept.follows = kept.follows.filter((row) => row.userid !== id && row.touserid !== id)
})

area({
  '/starv2/mine/myfriends': ({ me, body }) => ({
    list: page(followedBy(me.id), body).map(({ touserid }): Friend => {
      const { nickname: nick, avatar } = known(touserid)!
      return { touserid, user: { nick, avatar, motto: mottoOf(touserid) } }
    }),
  }),

  '/starv2/mine/dofriends': ({ me, body }) => {
    const touserid = number(body.touserid)
    if (!known(touserid) || touserid === me.id) refuse('无法关注该用户')
    const others = kept.follows.filter((row) => row.userid !== me.id || row.touserid !== touserid)
    kept.follows = number(body.isfocus) ? [{ userid: me.id, touserid }, ...others] : others
  },

  '/starv2/index/profile': ({ user, body }): { user: FanProfile } => {
    const { id, nickname: nick, avatar } = known(number(body.userid)) ?? refuse('用户不存在')
    return {
      user: {
        nick,
        avatar,
        motto: mottoOf(id),
        isfocus: followersOf(id).some(({ userid }) => userid === user?.id) ? 1 : 0,
        myfocus: followedBy(id).length,
        focusus: followersOf(id).length,
        stats: { userid: id, isvip: isWriter(id) ? 1 : 0, likes: likesFor(id) },
        stars: joinedBy(id),
      },
    }
  },
})
