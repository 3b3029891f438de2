import { FAILED, PASSED, WAITING, type Claim } from '@/areas/funding/claimRecord'
import { ONLINE, TASK, type TaskRank } from '@/areas/funding/projectRecord'
import { dateStr } from '@/libs/core/dates'
import { area, countOf, number, refuse, text, type Body } from '../../core/area'
import { seconds } from '../../core/clock'
import { db, nextId } from '../../core/db'
import { addDesk } from '../../core/operator'
import { stationWith } from '../station/stations'
import { sendNotice } from '../user/notices'
import { creditCoins, debitCoins } from '../user/wallet'
import { flag, onLaunch, picturesOf } from './launching'
import { serveList } from './listFiles'
import { claimantsOf, claimsOf, funding, projectOf, type StoredProject } from './projects'
import { openProject } from './support'

/** Tasks: fans show what they have done for a star, and the launcher pays them coins for it. */

/* Launching. */

const atLeastOne = (value: unknown, name: string) =>
  countOf(value, name) || refuse(`${name}应大于0`)

onLaunch(TASK, ({ body }, before) => ({
  // It sells nothing, and has no sums to show.
  ishidden: 1,
  attachs: {
    thumbs: picturesOf(body),
    isimage: flag(body.isimage),
    isvideo: flag(body.isvideo),
  },
  ...(before?.status !== ONLINE && {
    coinprice: atLeastOne(body.coinprice, '任务Kiv币'),
    joinlimit: atLeastOne(body.joinlimit, '人数上限'),
  }),
}))

/* Claims. */

const MOST = 99

/** Paths of files that the service has taken. */
const filesOf = (sent: unknown) =>
  (Array.isArray(sent) ? sent : []).map(text).filter((path) => db.files.has(path))

/** Nobody is let in above the limit; who takes part already may go on. */
function checkRoom(project: StoredProject, userid: number) {
  const people = claimantsOf(project)
  if (!people.has(userid) && people.size >= Number(project.joinlimit)) refuse('参与人数已达上限')
}

function newClaim(project: StoredProject, userid: number, body: Body): Claim {
  const nsize = number(body.nsize)
  if (!Number.isInteger(nsize) || nsize < 1 || nsize > MOST) refuse(`完成次数应在1-${MOST}之间`)
  const [thumbs, video] = [filesOf(body.thumbs), filesOf(body.video)]
  if (project.attachs.isvideo && !video.length) refuse('请选择视频')
  if (project.attachs.isimage && !thumbs.length) refuse('请选择图片')
  return {
    ...{ id: nextId('claim'), yyaid: project.id, userid, nsize, thumbs, video },
    remark: text(body.remark),
    stime: seconds(),
    status: WAITING,
    reason: '',
  }
}

const coinsFor = ({ yyaid, nsize }: Claim) => nsize * Number(projectOf(yyaid).coinprice)
const userWith = (userid: number) => db.users.find(({ id }) => id === userid)!

function ranking(project: StoredProject): TaskRank[] {
  const coins = new Map<number, number>()
  for (const claim of claimsOf(project).filter(({ status }) => status === PASSED)) {
    coins.set(claim.userid, (coins.get(claim.userid) ?? 0) + coinsFor(claim))
  }
  return [...coins]
    .sort(([, one], [, other]) => other - one)
    .map(([userid, ttlcoins]) => {
      const { nickname, avatar } = userWith(userid)
      return { user: { userid, nick: nickname, avatar }, ttlcoins }
    })
}

area({
  '/idols/dtask/join': ({ me, body }) => {
    const project = openProject(body.yyaid, TASK)
    checkRoom(project, me.id)
    funding.claims.unshift(newClaim(project, me.id, body))
  },

  '/idols/dtask/rank': ({ body }) => ({ list: ranking(projectOf(body.id)) }),
})

/* Verdicts. */

const STATES = { [WAITING]: '待审核', [PASSED]: '已通过', [FAILED]: '未通过' }

const waitingClaim = (id: unknown) =>
  funding.claims.find((claim) => claim.id === number(id) && claim.status === WAITING)

/** The launcher pays. Without enough coins the claim goes on waiting. */
function pass({ id }: Record<string, string>) {
  const claim = waitingClaim(id)
  if (!claim) return
  const { title, sid } = projectOf(claim.yyaid)
  const coins = coinsFor(claim)
  debitCoins(stationWith(sid).userid, coins, `任务奖励「${title}」`)
  creditCoins(claim.userid, coins, `完成任务「${title}」`)
  claim.status = PASSED
  sendNotice(claim.userid, '任务审核通过', `「${title}」奖励您${coins}点Kiv币`, '/pages/mine/coin')
}

const REASON = '凭证看不清，请重新提交'

function fail({ id, memo = REASON }: Record<string, string>) {
  const claim = waitingClaim(id)
  if (!claim) return
  Object.assign(claim, { status: FAILED, reason: memo })
  const { title } = projectOf(claim.yyaid)
  const link = `/pages/idols/detail?id=${claim.yyaid}`
  sendNotice(claim.userid, '任务审核未通过', `「${title}」：${memo}`, link)
}

addDesk('claims', {
  title: '任务审核',
  rows: () =>
    funding.claims.map(({ id, yyaid, userid, nsize, status, reason }) => ({
      id,
      text: `${projectOf(yyaid).title} · ${userWith(userid).nickname} · ${nsize}次 · ${STATES[status]}${reason}`,
      actions: status === WAITING ? ['通过', '拒绝'] : [],
    })),
  actions: { 通过: pass, 拒绝: fail },
})

serveList('/idols/dtask/exports', ({ id }) => [
  ['用户', '完成次数', '备注', '提交时间', '状态', '原因'],
  ...funding.claims
    .filter(({ yyaid }) => yyaid === id)
    .map(({ userid, nsize, remark, stime, status, reason }) => [
      userWith(userid).nickname,
      String(nsize),
      remark,
      dateStr(stime, 'Y-m-d h:i'),
      STATES[status],
      reason,
    ]),
])
