import type { JoinedStar, LevelEntry } from '@/state/userRecord'
import { refuse } from '../../core/area'
import { seconds } from '../../core/clock'
import { art, nextId, onGone, records } from '../../core/db'
import { supportOf } from '../order/orders'
import { CATALOGUE, IN_REVIEW } from './catalogue'
import { checkedIn, dayBefore, streakOf, type CheckIns } from './checkIns'

/** The stars, and who joined their communities. */

export interface Star {
  id: number
  star: string
  avatar: string
  /** 1 when the star's community is open. */
  status: number
}

interface Membership extends Pick<JoinedStar, 'id' | 'starid' | 'signtip'> {
  userid: number
  checkIns: CheckIns
  /** The fan's score for the star. */
  ltscore: number
}

const MOST = 3
const DAY = 86400

const join = (userid: number, starid: number, more: Partial<Membership> = {}): Membership => ({
  id: nextId('membership', 301),
  userid,
  starid,
  checkIns: [],
  signtip: 0,
  ltscore: 0,
  ...more,
})

export const stars = records(() => ({
  list: CATALOGUE.map(([star, emoji], index): Star => ({
    id: index + 1,
    star,
    avatar: art(emoji),
    status: star === IN_REVIEW ? 0 : 1,
  })),
  members: [
    join(10086201, 1, { checkIns: checkedIn(128, 6), signtip: 1, ltscore: 456 }),
    join(10086201, 3, { checkIns: checkedIn(12, 1, 4), ltscore: 38 }),
    join(10086202, 2),
    join(10086203, 1, { checkIns: checkedIn(301, 44), ltscore: 812 }),
    join(10086204, 1, { checkIns: checkedIn(96, 2), ltscore: 530 }),
    join(10086205, 1, { checkIns: checkedIn(210, 17), ltscore: 640 }),
    join(10086206, 1, { checkIns: checkedIn(33, 2, 6), ltscore: 120 }),
  ],
}))

/** Grade for a score out of 1000. */
const grade = (score: number) => 'DCBAS'[Math.min(Math.floor(score / 200), 4)]!

function asJoined({ userid, checkIns, ...member }: Membership): JoinedStar {
  const { star, avatar, status } = stars.list.find(({ id }) => id === member.starid)!
  const rank = stars.members.filter(
    ({ starid, ltscore }) => starid === member.starid && ltscore > member.ltscore,
  ).length
  const level = grade(member.ltscore)
  const levels = { llevel: level, lgylevel: level, lcxlevel: level, lzjlevel: level }
  const amounts = supportOf(userid, member.starid)
  const signs = {
    signeds: checkIns.length,
    lxsigns: streakOf(checkIns),
    signsmd: checkIns[0] ?? '',
  }
  return { ...member, ...signs, userid, star, avatar, status, ...levels, rank: rank + 1, amounts }
}

/** The stars that a user joined, in the user's order. */
export const joinedBy = (userid: number) =>
  stars.members.filter((member) => member.userid === userid).map(asJoined)

/** Makes these the stars of a user, in this order. What a membership gathered stays with it. */
export function joinStars(userid: number, starids: number[]) {
  const known = starids.every((starid) => stars.list.some(({ id }) => id === starid))
  if (!starids.length || !known) refuse('请选择喜爱的爱豆')
  if (starids.length > MOST || new Set(starids).size < starids.length) refuse('最多选择三位爱豆')
  const before = stars.members.filter((member) => member.userid === userid)
  const after = starids.map(
    (starid) => before.find((member) => member.starid === starid) ?? join(userid, starid),
  )
  stars.members = [...stars.members.filter((member) => member.userid !== userid), ...after]
}

onGone(({ id }) => {
  stars.members = stars.members.filter(({ userid }) => userid !== id)
})

const membership = (userid: number, starid: number) =>
  stars.members.find((member) => member.userid === userid && member.starid === starid)

/** The days on which a user checked in for a star. */
export const checkInsOf = (userid: number, starid: number): CheckIns =>
  membership(userid, starid)?.checkIns ?? []

/** Checks a user in for a star, once a day; gives how many days in a row that makes. */
export function checkIn(userid: number, starid: number): number {
  const { checkIns } = membership(userid, starid) ?? refuse('您还没有加入该明星')
  if (checkIns[0] === dayBefore()) refuse('今天已经签到过了哟')
  checkIns.unshift(dayBefore())
  return streakOf(checkIns)
}

/** Turns the reminder to check in for a star on or off. */
export function remind(userid: number, starid: number, on: boolean) {
  const member = membership(userid, starid) ?? refuse('您还没有加入该明星')
  member.signtip = on ? 1 : 0
}

const CHANGES = [
  ['每日签到', 2],
  ['支持生日应援项目', 30],
  ['连续签到七天', 10],
  ['三天没有来', -5],
  ['会客厅送花', 8],
] as const

/** How a fan's score for a star came about, the newest change first. */
export function scoreOf(userid: number, starid: number): LevelEntry[] {
  const entries: LevelEntry[] = []
  let ttlscore = membership(userid, starid)?.ltscore ?? 0
  for (let index = 0; ttlscore > 0 && index < 12; index++) {
    const [title, score] = CHANGES[index % CHANGES.length]!
    entries.push({ title, score, ttlscore, lmsg: '', stime: seconds() - (index + 1) * 2 * DAY })
    ttlscore -= score
  }
  return entries
}
