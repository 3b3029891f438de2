/*
 * Computes the rankings of stars, fans and projects anew from the verified donations on each
 * request, so no totals are stored that a refund or a verdict would have to correct. Donations are
 * grouped by star or by fan, each group is summed up by `standingOf`, and `ranked` sorts the rows
 * and adds the places. Searching and paging come last, so they don't affect a rank.
 */
import {
  OVERALL,
  VERIFIED,
  type Contributor,
  type ProjectStar,
  type RankedStar,
  type StarCharity,
} from '@/areas/charity/donationRecord'
import { placesOf } from '@/components/auctions/bids'
import { DAY } from '@/libs/core/dates'
import { addMoney } from '@/libs/core/money'
import { area, number, page, text } from '../../core/area'
import { seconds } from '../../core/clock'
import { publicProfile } from '../../core/db'
import { findStars, starOf } from '../star/stars'
import { config } from './catalogue'
import { amountOf, donations } from './donations'
import type { Donation } from './gifts'

/** Rankings of stars, fans and projects, derived from the donations. */

/** Points for donated goods. */
const GOODS = 20
/** Number of days that count for the ranking of rising stars. */
const LATEST = 30

/**
 * The status comes last in the object, so a caller's filter can't replace it.
 */
const verified = (wanted: Partial<Donation> = {}) => donations({ ...wanted, status: VERIFIED })

/**
 * A donation gives its promised points, else its amount in yuan, else the flat points for goods.
 * `??` keeps a promise of 0 points, while `||` turns an amount of 0 into 20. Rounding follows the
 * addition: two donations of 0.5 yuan give 1 point, not 0.
 */
const standingOf = (given: readonly Donation[]) => ({
  score: Math.floor(addMoney(...given.map((gift) => gift.points ?? (amountOf(gift) || GOODS)))),
  amount: addMoney(...given.map(amountOf)),
  times: given.length,
})

/** Sorts the rows, the highest first, and adds their ranks. */
function ranked<Row>(rows: Row[], by: (row: Row) => number): (Row & { rank: number })[] {
  // Rows with a value of 0 are dropped, so whoever has given nothing gets no rank.
  const sorted = rows.filter((row) => by(row) > 0).sort((one, other) => by(other) - by(one))
  const places = placesOf(sorted.map(by))
  return sorted.map((row, index) => ({ ...row, rank: places[index]! }))
}

/**
 * Makes a row for each star, also for those without donations; `ranked` removes these later.
 */
const byStar = (given: readonly Donation[]) =>
  findStars().map(({ id: starid, star, avatar }) => ({
    starid,
    star,
    avatar,
    ...standingOf(given.filter((donation) => donation.starid === starid)),
  }))

function starRanking(rtype: number = OVERALL): RankedStar[] {
  // Any type other than the overall one means the last 30 days, counted back from the current
  // second. A donation exactly 30 days old still counts.
  const since = rtype === OVERALL ? 0 : seconds() - LATEST * DAY
  const given = verified().filter(({ addtime }) => addtime >= since)
  return ranked(byStar(given), ({ score }) => score)
}

/** The public profile of every anonymous donor. */
const UNKNOWN = { userid: -1, nick: '匿名用户', avatar: '' }

/** Returns the donor as other users see them. */
export const donorOf = ({ userid, anonymous }: Donation) =>
  anonymous ? UNKNOWN : publicProfile(userid)

/** Ranks the fans of a star. A fan's anonymous donations have a row of their own. */
function contributors(starid: number): Contributor[] {
  const byFan = new Map<string, Donation[]>()
  for (const donation of verified({ starid })) {
    // Anonymity is part of the key. In a shared row, the anonymous donations would raise the score
    // under the fan's name and so give them away.
    const fan = `${donation.userid}/${donation.anonymous}`
    byFan.set(fan, [...(byFan.get(fan) ?? []), donation])
  }
  const rows = [...byFan.values()].map((given) => {
    // The first donation is enough to find the profile, since all in the group have the same donor
    // and anonymity. Several anonymous fans get separate rows that look alike, each with the id
    // -1.
    const { userid, ...user } = donorOf(given[0]!)
    return { userid, user, ...standingOf(given) }
  })
  return ranked(rows, ({ score }) => score)
}

function projectStars(gyproject: number): ProjectStar[] {
  // Only the amount is passed on. A star with nothing but donated goods for this project has an
  // amount of 0 and doesn't appear.
  const rows = byStar(verified({ gyproject })).map(({ starid, star, avatar, amount }) => ({
    starid,
    star,
    avatar,
    amount,
  }))
  return ranked(rows, ({ amount }) => amount)
}

function charityOf(starid: number): StarCharity {
  const { star, avatar } = starOf(starid)
  const given = verified({ starid })
  // The rank comes from the overall ranking. A star without points isn't in it and gets 0.
  const ranking = starRanking()
  const countOf = (type: number) => given.filter(({ gyobject }) => gyobject === type).length
  // Counts donations per type, with the type's id as the key. Types without donations are listed
  // with 0.
  const counts = Object.fromEntries(config.rktype.map(({ id }) => [id, countOf(id)]))
  return {
    star,
    avatar,
    rank: ranking.find((row) => row.starid === starid)?.rank ?? 0,
    stats: { ...counts, score: standingOf(given).score },
    tsize: given.length,
    sharetext: `以${star}之名，粉丝已完成${given.length}次公益。`,
  }
}

area({
  '/benefit/gysite/main': () => ({ datas: { irank: starRanking().slice(0, 3) } }),

  '/benefit/gysite/dorank': ({ body }) => {
    const words = text(body.query).trim()
    // Filters after ranking, so a star in fourth place is still shown as fourth when it is the
    // only match.
    const rows = starRanking(number(body.rtype)).filter(({ star }) => star.includes(words))
    return { list: page(rows, body) }
  },

  '/benefit/gysite/douser': ({ body }) => ({
    users: page(contributors(number(body.starid)), body),
  }),

  '/benefit/gysite/postats': ({ body }) => ({
    stars: page(projectStars(number(body.projectid)), body),
  }),

  '/benefit/gysite/dostats': ({ body }) => ({ datas: charityOf(starOf(body.starid).id) }),
})
