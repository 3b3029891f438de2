import { ONLINE, TASK, type TaskRank } from '@/areas/funding/projectRecord'
import { FAILED, PASSED, WAITING, type TaskClaim } from '@/areas/station/claimRecord'
import { dateStr } from '@/libs/core/dates'
import {
  area,
  countOf,
  number,
  page,
  refuse,
  text,
  uploadsOf,
  typedText,
  type Body,
} from '../../core/area'
import { seconds } from '../../core/clock'
import { db, publicProfile, nextId } from '../../core/db'
import { unchangeable, onCorrectedForm } from '../../core/once'
import { stationById, usersWithRight } from '../station/stations'
import { sendNotice } from '../user/notices'
import { creditCoins, debitCoins, walletOf } from '../user/wallet'
import { flag, onLaunch } from './launching'
import { serveList } from './listFiles'
import {
  claimantsOf,
  claimsOf,
  coinsFor,
  funding,
  hasProjectRight,
  ownProject,
  payerOf,
  projectFor,
  projectOf,
  type StoredClaim,
  type StoredProject,
} from './projects'
import { openProject } from './support'

/**
 * Tasks: fans submit proof of what they did for a star. When a member of the station approves a claim, the fan gets coins
 * of the user who launched the task.
 */

/* Launching. */

const atLeastOne = (value: unknown, name: string) =>
  countOf(value, name) || refuse(`${name}应大于0`)

onLaunch(TASK, ({ body }, before) => ({
  // A task sells nothing, so it has no sales to show.
  ishidden: 1,
  attachs: {
    thumbs: uploadsOf(body.thumbs),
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

/** Returns the paths of uploaded files. */
const filesOf = (sent: unknown) =>
  (Array.isArray(sent) ? sent : []).map(text).filter((path) => db.files.has(path))

/** Refuses new participants above the limit. Current participants may submit further claims. */
function requireRoom(project: StoredProject, userid: number) {
  const people = claimantsOf(project)
  if (!people.has(userid) && people.size >= Number(project.joinlimit)) refuse('参与人数已达上限')
}

function newClaim(project: StoredProject, userid: number, body: Body): StoredClaim {
  const nsize = number(body.nsize)
  if (!Number.isInteger(nsize) || nsize < 1 || nsize > MOST) refuse(`完成次数应在1-${MOST}之间`)
  const [thumbs, video] = [filesOf(body.thumbs), filesOf(body.video)]
  if (project.attachs.isvideo && !video.length) refuse('请选择视频')
  if (project.attachs.isimage && !thumbs.length) refuse('请选择图片')
  return {
    id: nextId('claim'),
    yyaid: project.id,
    userid,
    nsize,
    stime: seconds(),
    status: WAITING,
    remark: '',
    attchs: { remark: typedText(body.remark), thumbs, video },
  }
}

function ranking(project: StoredProject): TaskRank[] {
  const coins = new Map<number, number>()
  for (const claim of claimsOf(project).filter(({ status }) => status === PASSED)) {
    coins.set(claim.userid, (coins.get(claim.userid) ?? 0) + coinsFor(claim))
  }
  return [...coins]
    .sort(([, one], [, other]) => other - one)
    .map(([userid, ttlcoins]) => ({ user: publicProfile(userid), ttlcoins }))
}

function toClaim(claim: StoredClaim): TaskClaim {
  const { nick, avatar } = publicProfile(claim.userid)
  return { ...claim, coins: coinsFor(claim), user: { nick, avatar } }
}

onCorrectedForm({ '/idols/dtask/join': unchangeable })

area({
  '/idols/dtask/join': (call) => {
    const { me, body } = call
    const project = openProject(call, TASK)
    requireRoom(project, me.id)
    const claim = newClaim(project, me.id, body)
    if (!claimsOf(project).some(({ status }) => status === WAITING)) askForVerdict(project)
    funding.claims.unshift(claim)
  },

  '/idols/dtask/rank': (call) => ({ list: ranking(projectFor(call)) }),

  // Only members with a right about projects see the proofs of others.
  '/idols/dtask/dolist': ({ me, body }) => {
    const project = projectOf(body.id)
    const seesAll = hasProjectRight(me.id, project) && !number(body.ismine)
    const status = number(body.status)
    const claims = funding.claims.filter(
      (claim) =>
        claim.yyaid === project.id &&
        (seesAll || claim.userid === me.id) &&
        (status < 0 || claim.status === status),
    )
    return { list: page(claims, body).map(toClaim) }
  },

  '/idols/dtask/check': ({ me, body }) => {
    const project = ownProject(me, body.yyaid, 'F004')
    const claim =
      funding.claims.find(({ id, yyaid }) => id === number(body.taskid) && yyaid === project.id) ??
      refuse('该任务不存在')
    if (claim.status !== WAITING) refuse('该任务已审核')
    if (number(body.status) === PASSED) pass(claim, project, me.id)
    else if (number(body.status) === FAILED) fail(claim, project, typedText(body.remark, 200))
  },
})

/**
 * Notifies the members who can approve claims. Sent only for the first pending claim, because its page lists the
 * others, too.
 */
function askForVerdict({ id, sid, title }: StoredProject) {
  for (const userid of usersWithRight('F004', stationById(sid))) {
    const link = `/pages/mine/station/task/list?id=${id}`
    sendNotice(userid, '有任务等待审核', `粉丝完成了「${title}」，请尽快审核`, link)
  }
}

/** Approves a claim. If there are too few coins, it stays pending. */
function pass(claim: StoredClaim, project: StoredProject, judge: number) {
  const { title } = project
  const coins = coinsFor(claim)
  const payer = payerOf(project)
  if (payer !== judge && walletOf(payer).last_coin < coins) {
    refuse('任务Kiv币不足，请联系任务发起人充值')
  }
  debitCoins(payer, coins, `任务奖励「${title}」`)
  creditCoins(claim.userid, coins, `完成任务「${title}」`)
  claim.status = PASSED
  sendNotice(claim.userid, '任务审核通过', `「${title}」奖励您${coins}点Kiv币`, '/pages/mine/coin')
}

function fail(claim: StoredClaim, { id, title }: StoredProject, remark: string) {
  if (!remark) refuse('请填写拒绝理由')
  Object.assign(claim, { status: FAILED, remark })
  const link = `/pages/mine/idolsTask?id=${id}&s=1`
  sendNotice(claim.userid, '任务审核未通过', `「${title}」：${remark}`, link)
}

const STATES = { [WAITING]: '待审核', [PASSED]: '已通过', [FAILED]: '未通过' }

serveList('/idols/dtask/exports', ({ id }) => [
  ['用户', '完成次数', '备注', '提交时间', '状态', '原因'],
  ...funding.claims
    .filter(({ yyaid }) => yyaid === id)
    .map(({ userid, nsize, attchs, stime, status, remark }) => [
      publicProfile(userid).nick,
      String(nsize),
      attchs.remark,
      dateStr(stime, 'Y-m-d h:i'),
      STATES[status],
      remark,
    ]),
])
