import { dateStr } from '@/libs/core/dates'
import type { JoinedStar, LevelEntry } from '@/state/userRecord'
import { refuse } from '../../core/area'
import { seconds } from '../../core/clock'
import { art, nextId, onGone, records } from '../../core/db'
import { supportOf } from '../order/orders'

/** The stars, and who joined their communities. */

export interface Star {
  id: number
  star: string
  avatar: string
  /** 1 when the star's community is open. */
  status: number
}

interface Membership extends Pick<JoinedStar, 'id' | 'starid' | 'lxsigns' | 'signsmd' | 'signtip'> {
  userid: number
  signeds: number
  /** The fan's score for the star. */
  ltscore: number
}

const MOST = 3
const DAY = 86400
const day = (daysAgo = 0) => dateStr(seconds() - daysAgo * DAY, 'Ymd')

const join = (userid: number, starid: number, more: Partial<Membership> = {}): Membership => ({
  id: nextId('membership', 301),
  userid,
  starid,
  signeds: 0,
  lxsigns: 0,
  signsmd: '',
  signtip: 0,
  ltscore: 0,
  ...more,
})

export const stars = records(() => ({
  list: [
    ['林夏', 'sun-with-face'],
    ['周屿', 'desert-island'],
    ['沈星禾', 'glowing-star'],
    ['江野', 'deciduous-tree'],
    ['许知意', 'tulip'],
    ['白鹭', 'swan'],
  ].map(([star, emoji], index): Star => ({
    id: index + 1,
    star: star!,
    avatar: art(emoji!),
    status: index < 5 ? 1 : 0,
  })),
  members: [
    join(10086201, 1, { signeds: 128, lxsigns: 6, signsmd: day(1), signtip: 1, ltscore: 456 }),
    join(10086201, 3, { signeds: 12, lxsigns: 1, signsmd: day(4), ltscore: 38 }),
    join(10086202, 2),
    join(10086203, 1, { signeds: 301, lxsigns: 44, signsmd: day(1), ltscore: 812 }),
    join(10086204, 1, { signeds: 96, lxsigns: 2, signsmd: day(1), ltscore: 530 }),
    join(10086205, 1, { signeds: 210, lxsigns: 17, signsmd: day(1), ltscore: 640 }),
    join(10086206, 1, { signeds: 33, signsmd: day(6), ltscore: 120 }),
  ],
}))

/** Grade for a score out of 1000. */
const grade = (score: number) => 'DCBAS'[Math.min(Math.floor(score / 200), 4)]!

function asJoined({ userid, ...member }: Membership): JoinedStar {
  const { star, avatar, status } = stars.list.find(({ id }) => id === member.starid)!
  const rank = stars.members.filter(
    ({ starid, ltscore }) => starid === member.starid && ltscore > member.ltscore,
  ).length
  const level = grade(member.ltscore)
  const levels = { llevel: level, lgylevel: level, lcxlevel: level, lzjlevel: level }
  const amounts = supportOf(userid, member.starid)
  return { ...member, userid, star, avatar, status, ...levels, rank: rank + 1, amounts }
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

/** Checks a user in for a star, once a day; gives how many days in a row that makes. */
export function checkIn(userid: number, id: number): number {
  const member = stars.members.find((row) => row.id === id && row.userid === userid)
  if (!member) refuse('您还没有加入该明星')
  if (member.signsmd === day()) refuse('今天已经签到过了哟')
  member.lxsigns = member.signsmd === day(1) ? member.lxsigns + 1 : 1
  member.signeds++
  member.signsmd = day()
  return member.lxsigns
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
  const member = stars.members.find((row) => row.userid === userid && row.starid === starid)
  const entries: LevelEntry[] = []
  let ttlscore = member?.ltscore ?? 0
  for (let index = 0; ttlscore > 0 && index < 12; index++) {
    const [title, score] = CHANGES[index % CHANGES.length]!
    entries.push({ title, score, ttlscore, lmsg: '', stime: seconds() - (index + 1) * 2 * DAY })
    ttlscore -= score
  }
  return entries
}
