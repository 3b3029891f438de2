import type { Friend } from '@/areas/star/minev2Srv'
import { area, number, page, refuse } from '../../core/area'
import { db, publicProfile, idOf, onAccountDeletion, records } from '../../core/db'
import { mottoOf } from '../user/profiles'

/** Pairs of users: the first one follows the second. */

const kept = records(() => ({
  /** Newest first. */
  follows: [
    [idOf('小满'), idOf('阿柚')],
    [idOf('小满'), idOf('一只栗子')],
    [idOf('阿柚'), idOf('小满')],
    [idOf('北北'), idOf('林夏应援站')],
  ].map(([userid, touserid]) => ({ userid: userid!, touserid: touserid! })),
}))

export const known = (userid: number) => db.users.find(({ id }) => id === userid)

export const followedBy = (id: number) => kept.follows.filter(({ userid }) => userid === id)
export const followersOf = (id: number) => kept.follows.filter(({ touserid }) => touserid === id)

onAccountDeletion(({ id }) => {
  kept.follows = kept.follows.filter((row) => row.userid !== id && row.touserid !== id)
})

area({
  '/starv2/mine/myfriends': ({ me, body }) => ({
    list: page(followedBy(me.id), body).map(({ touserid }): Friend => {
      const { nick, avatar } = publicProfile(touserid)
      return { touserid, user: { nick, avatar, motto: mottoOf(touserid) } }
    }),
  }),

  '/starv2/mine/dofriends': ({ me, body }) => {
    const touserid = number(body.touserid)
    if (!known(touserid) || touserid === me.id) refuse('无法关注该用户')
    const others = kept.follows.filter((row) => row.userid !== me.id || row.touserid !== touserid)
    kept.follows = number(body.isfocus) ? [{ userid: me.id, touserid }, ...others] : others
  },
})
