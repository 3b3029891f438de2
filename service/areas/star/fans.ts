/*
 * Works out rankings and profiles of fans on request from check-ins, pictures, likes, comments,
 * orders and rulings, without storing any totals. A measure turns a fan and a star into a number;
 * a board applies it to the star's members and sorts them, and a fan's place is looked up in that
 * board. Profiles use the score ranking for each joined star, so every star shown means computing
 * a whole board.
 */
import type { FanProfile } from '@/areas/star/starIdxSrv'
import type { FanMeasure, FanPlace, FanRow } from '@/areas/star/fanBoards'
import { POSTED } from '@/areas/star/posted'
import { formatPrice } from '@/libs/core/money'
import type { FanStar, JoinedStar } from '@/state/userRecord'
import { area, number, page, refuse, text } from '../../core/area'
import { publicProfile } from '../../core/db'
import { supportOf } from '../order/orders'
import { mottoOf } from '../user/profiles'
import { commentsOn } from './comments'
import { followedBy, followersOf, known } from './friends'
import { likesOf } from './likes'
import { rulingsFor } from './patrol'
import { pictures } from './pictures'
import { checkInsOf, joinedBy, showSupport, stars } from './stars'
import { isWriter } from './writers'

/** Rankings of a star's fans, derived from what they have done for the star. */

const countOf = <Item>(items: readonly Item[], count: (item: Item) => number) =>
  items.reduce((sum, item) => sum + count(item), 0)

/**
 * Goes through all pictures on each call. The score measure calls this once per fan, so the cost
 * of a board grows with members times pictures.
 */
const picturesOf = (starid: number) => pictures.list.filter((row) => row.starid === starid)

/** Number of likes for a fan's pictures, of one star or of all. */
const likesFor = (userid: number, starid?: number) =>
  countOf(
    pictures.list.filter((row) => row.userid === userid && (!starid || row.starid === starid)),
    ({ id }) => likesOf(POSTED.PICTURE, id).likes,
  )

/** Number of pictures, comments and likes that a fan has contributed to a star's community. */
const givenBy = (userid: number, starid: number) =>
  countOf(
    picturesOf(starid),
    (row) =>
      Number(row.userid === userid) +
      likesOf(POSTED.PICTURE, row.id, userid).islike +
      commentsOn(row.id).filter((comment) => comment.userid === userid).length,
  )

/**
 * The keys are also the values that a request may send as sorts, and the field names under which
 * the sizes are returned. Renaming one changes what the client sees.
 */
const MEASURES: Record<FanMeasure, (userid: number, starid: number) => number> = {
  // Each contribution weighs the same: three check-ins, one picture, two likes given and one
  // comment make 7.
  score: (userid, starid) => checkInsOf(userid, starid).length + givenBy(userid, starid),
  amounts: (userid, starid) => supportOf(userid, starid),
  likes: likesFor,
  // Counted separately and not part of the score.
  juages: (userid, starid) => rulingsFor(userid, starid),
  signeds: (userid, starid) => checkInsOf(userid, starid).length,
}

/**
 * Checks own keys, so an inherited name such as "toString" doesn't pass as a measure.
 */
const isMeasure = (name: string): name is FanMeasure => Object.hasOwn(MEASURES, name)

/** Ranks the fans of a star, best first. The ranking by money spent includes only fans who have agreed to it. */
function boardOf(starid: number, measure: FanMeasure) {
  // Fans with a size of 0 are left out. Equal sizes keep the order of stars.members, as the sort
  // is stable, and still get different ranks: sizes 9, 5 and 5 are ranked 1, 2 and 3.
  const fans = stars.members.filter((member) => member.starid === starid)
  return fans
    .filter(({ isopen }) => isopen || measure !== 'amounts')
    .map(({ userid }) => ({ userid, nsize: MEASURES[measure](userid, starid) }))
    .filter(({ nsize }) => nsize > 0)
    .sort((a, b) => b.nsize - a.nsize)
}

/**
 * Tells two cases apart: a user who hasn't joined the star gets undefined, while a member who
 * isn't on the board gets rank 0, since findIndex returns -1, and size 0. In the ranking by money
 * this also applies to a member who hasn't agreed to be shown, whatever they spent.
 */
function placeOf(userid: number, starid: number, measure: FanMeasure): FanPlace | undefined {
  const member = stars.members.find((row) => row.starid === starid && row.userid === userid)
  if (!member) return undefined
  const board = boardOf(starid, measure)
  const index = board.findIndex((row) => row.userid === userid)
  return {
    rank: index + 1,
    nsize: board[index]?.nsize ?? 0,
    isopen: member.isopen ? 1 : 0,
    user: publicProfile(userid),
  }
}

/** A fan's stars, with the fan's place in the ranking by score. */
export const starsOf = (userid: number): JoinedStar[] =>
  joinedBy(userid).map((star) => ({ ...star, rank: placeOf(userid, star.starid, 'score')!.rank }))

/**
 * Copies the fields by name, so anything else that a joined star carries, or gains later, stays
 * out of the public profile.
 */
const asFan = (joined: JoinedStar): FanStar => {
  const { starid, star, rank, lgylevel, lcxlevel, lzjlevel, stime } = joined
  const { ltscore, lgyscore, lcxscore, lzjscore } = joined
  return {
    starid,
    star,
    rank,
    lgylevel,
    lcxlevel,
    lzjlevel,
    stime,
    ltscore,
    lgyscore,
    lcxscore,
    lzjscore,
  }
}

area({
  '/starv2/index/profile': ({ user, body }): { user: FanProfile } => {
    // The profile is that of the user in the request. The signed-in user matters just for isfocus,
    // which is 0 for visitors.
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
        stars: starsOf(id).map(asFan),
      },
    }
  },

  '/starv2/rank/dolist': ({ user, body }): { list: FanRow[]; mine?: FanPlace } => {
    // The list is paged, but mine is looked up in the full board, so the rank is right even when
    // the fan is on another page. It describes the user named in the request, or else the
    // signed-in one.
    const starid = number(body.starid)
    // The name has to be checked before boardOf, which calls the measure by this key.
    const measure = text(body.sorts)
    if (!isMeasure(measure)) refuse('没有这个榜单')
    return {
      list: page(boardOf(starid, measure), body).map(({ userid, nsize }) => ({
        user: publicProfile(userid),
        [measure]: nsize,
      })),
      mine: placeOf(number(body.userid) || (user?.id ?? 0), starid, measure),
    }
  },

  '/starv2/mine/openstats': ({ me, body }) =>
    showSupport(me.id, number(body.starid), number(body.isopen) === 1),

  // The total is always derived from the orders, so there is nothing to recalculate.
  '/user/stats/payReset': ({ me, body }) => ({
    amount: formatPrice(supportOf(me.id, number(body.starid))),
  }),
})
