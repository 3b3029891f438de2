import type { Star } from '@/areas/star/starSrv'
import type { JoinedStar, LevelEntry } from '@/state/userRecord'
import { number, refuse } from '../../core/area'
import { seconds } from '../../core/clock'
import { config } from '../../core/config'
import { idOf, nextId, onAccountDeletion, records } from '../../core/db'
import { sampleScore, sumScore, type ScoreChange } from '../../core/scores'
import { supportOf } from '../order/orders'
import { sampleStars } from './catalogue'
import { checkedIn, dayBefore, streakOf, type CheckIns } from '../daily/checkIns'

/** Stars and the members of their communities. */

interface Membership extends Pick<JoinedStar, 'id' | 'starid' | 'signtip'> {
  userid: number
  checkIns: CheckIns
  /** Changes of the fan's score for the star, oldest first. */
  score: ScoreChange[]
  /** Whether the fan has agreed to appear in the ranking by money spent. */
  isopen: boolean
}

const MOST = 3

/** Maximum of each part of the score: charity, support for the star, and honesty. */
const MOST_BY_PART = config.level.umax
const [CHARITY, FAN, HONESTY] = [1, 2, 3] as const
const CHECK_IN = { part: FAN, title: '每日签到', score: 2 } as const

const LATEST = [
  { part: FAN, title: '支持生日应援项目', score: 30 },
  { part: CHARITY, title: '以明星之名捐赠', score: 12, lmsg: '乡村图书角计划' },
  CHECK_IN,
  { part: HONESTY, title: '三天没有来', score: -5, lmsg: '连续三天未签到' },
  CHECK_IN,
  { part: HONESTY, title: '完成实名认证', score: 20 },
  { part: FAN, title: '会客厅送花', score: 8 },
  CHECK_IN,
] as const
const scored = (total: number, latest: readonly Omit<ScoreChange, 'stime'>[] = LATEST) =>
  sampleScore(total, MOST_BY_PART, latest)

const join = (userid: number, starid: number, more: Partial<Membership> = {}): Membership => ({
  id: nextId('membership', 301),
  userid,
  starid,
  checkIns: [],
  signtip: 0,
  score: [],
  isopen: false,
  ...more,
})

export const stars = records(() => ({
  list: sampleStars(),
  members: [
    join(idOf('小满'), 1, { checkIns: checkedIn(128, 6), signtip: 1, score: scored(456) }),
    join(idOf('小满'), 3, { checkIns: checkedIn(12, 1, 4), score: scored(38, [CHECK_IN]) }),
    join(idOf('一只栗子'), 2),
    join(idOf('林夏应援站'), 1, { checkIns: checkedIn(301, 44), score: scored(812) }),
    join(idOf('林夏的小行星'), 1, { checkIns: checkedIn(96, 2), score: scored(530) }),
    join(idOf('阿柚'), 1, { checkIns: checkedIn(210, 17), score: scored(640) }),
    join(idOf('北北'), 1, { checkIns: checkedIn(33, 2, 6), score: scored(120) }),
  ],
  /** Former memberships. They are restored when the user joins the star again. */
  left: [] as Membership[],
}))

/** Grade from D to S for a score and its maximum. Empty for 0. */
const grade = (score: number, most = 1000) =>
  score ? 'DCBAS'[Math.min(Math.floor((score / most) * 5), 4)]! : ''

/** A membership as sent to the app, without the fan's rank. */
function asJoined({
  userid,
  checkIns,
  score,
  isopen: _,
  ...member
}: Membership): Omit<JoinedStar, 'rank'> {
  const { star, avatar, cover, birthday, constellation, occupation, status } = stars.list.find(
    ({ id }) => id === member.starid,
  )!
  const { parts, total, stime } = sumScore(score, MOST_BY_PART)
  const gradeOf = (part: 1 | 2 | 3) => grade(parts[part], MOST_BY_PART[part])
  return {
    ...member,
    userid,
    star,
    avatar,
    cover,
    birthday,
    constellation,
    occupation,
    status,
    signeds: checkIns.length,
    lxsigns: streakOf(checkIns),
    signsmd: checkIns[0] ?? '',
    llevel: grade(total),
    lgylevel: gradeOf(CHARITY),
    lzjlevel: gradeOf(FAN),
    lcxlevel: gradeOf(HONESTY),
    lgyscore: parts[CHARITY],
    lzjscore: parts[FAN],
    lcxscore: parts[HONESTY],
    ltscore: total,
    stime,
    amounts: supportOf(userid, member.starid),
  }
}

export const findStar = (id: unknown) => stars.list.find((star) => star.id === number(id))

export const starOf = (id: unknown, refusal = '该明星不存在'): Star =>
  findStar(id) ?? refuse(refusal)

/** Finds stars by name. Without a query, returns all of them. */
export const findStars = (words = '') => stars.list.filter(({ star }) => star.includes(words))

/** The user's stars, in the order that the user chose. */
export const joinedBy = (userid: number) =>
  stars.members.filter((member) => member.userid === userid).map(asJoined)

/** Replaces a user's stars, in this order. Check-ins and scores of earlier memberships are kept. */
export function joinStars(userid: number, starids: number[]) {
  const chosen = stars.list.filter(({ id }) => starids.includes(id))
  if (chosen.length < new Set(starids).size) refuse('请选择喜爱的爱豆')
  if (starids.length > MOST || chosen.length < starids.length) refuse('最多选择三位爱豆')
  if (chosen.some(({ cover }) => !cover)) refuse('爱豆资料不完整，请点击相应封面图前往补充哟')
  const known = [...stars.members, ...stars.left].filter((member) => member.userid === userid)
  forget(userid)
  const after = starids.map(
    (starid) => known.find((member) => member.starid === starid) ?? join(userid, starid),
  )
  stars.members.push(...after)
  stars.left.push(...known.filter((member) => !after.includes(member)))
}

function forget(userid: number) {
  stars.members = stars.members.filter((member) => member.userid !== userid)
  stars.left = stars.left.filter((member) => member.userid !== userid)
}

onAccountDeletion(({ id }) => forget(id))

const membership = (userid: number, starid: number) =>
  stars.members.find((member) => member.userid === userid && member.starid === starid)

/** Days on which a user checked in for a star. */
export const checkInsOf = (userid: number, starid: number): CheckIns =>
  membership(userid, starid)?.checkIns ?? []

/** Checks a user in for a star, once a day. Returns the number of consecutive days. */
export function checkIn(userid: number, starid: number): number {
  const { checkIns, score } = membership(userid, starid) ?? refuse('您还没有加入该明星')
  if (checkIns[0] === dayBefore()) refuse('今天已经签到过了哟')
  const today = [...stars.members, ...stars.left].filter(
    (member) => member.userid === userid && member.checkIns[0] === dayBefore(),
  )
  if (today.length >= MOST) refuse(`每天最多为${MOST}位明星签到`)
  checkIns.unshift(dayBefore())
  score.push({ ...CHECK_IN, stime: seconds() })
  return streakOf(checkIns)
}

/** Shows a fan in the star's ranking by money spent, or removes them from it. */
export function showSupport(userid: number, starid: number, isopen: boolean) {
  const member = membership(userid, starid) ?? refuse('您还没有加入该明星')
  member.isopen = isopen
}

/** Turns the reminder to check in for a star on or off. */
export function remind(userid: number, starid: number, on: boolean) {
  const member = membership(userid, starid) ?? refuse('您还没有加入该明星')
  member.signtip = on ? 1 : 0
}

/** Changes of a fan's score for a star, newest first. */
export const scoreLogs = (userid: number, starid: number): LevelEntry[] =>
  sumScore(membership(userid, starid)?.score ?? [], MOST_BY_PART).logs
