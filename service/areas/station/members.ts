import { ONLINE } from '@/areas/funding/projectRecord'
import type { FoundUser, StationLogEntry, StationMember } from '@/areas/station/teamerSrv'
import { maskPhone } from '@/libs/mask'
import { area, number, page, refuse, text, type Call } from '../../core/area'
import { daysBack, seconds } from '../../core/clock'
import { db, idOf, isDeletedAccount, records, type UserRecord } from '../../core/db'
import { edit, editsOf } from '../../core/edits'
import { projectsOf } from '../funding/projects'
import { sendNotice } from '../user/notices'
import { awaits, failWithdrawal, isOpen, withdrawalsOf } from '../user/withdrawals'
import { creditOf, idNumberOf, isVerified, verificationOf } from '../identity/identity'
import { changeText, isRole, onlyRights } from './rights'
import {
  requireStation,
  leaveRefused,
  makeHead,
  REFUSED,
  setMembers,
  stationOfUser,
  stationOfHead,
  type Member,
  type StationRecord,
} from './stations'

/**
 * The administrators of a station with their rights, the supervisors of its withdrawals, and the log of all changes.
 * The station is always the one of the signed-in user. A station id in the request is ignored.
 */

const [HEAD, ADMINISTRATOR, SECOND, WITHOUT_PHONE] = [
  idOf('林夏应援站'),
  idOf('阿柚'),
  idOf('北北'),
  idOf('拾光'),
]

interface LogRecord {
  station: number
  stime: number
  opuserid: number
  userid: number
  remark: string
}

/** Sample log entries of the first station, repeated in turn. */
const EVENTS: [userid: number, remark: string][] = [
  [ADMINISTRATOR, '新增权限：查看项目、安全提现'],
  [SECOND, '角色：策划'],
  [WITHOUT_PHONE, '取消权限：编辑账单'],
  [ADMINISTRATOR, '设置为提现监督人'],
  [SECOND, '设置为提现监督人'],
  [WITHOUT_PHONE, '新增管理员：美工'],
  [SECOND, '新增管理员：管理员'],
  [ADMINISTRATOR, '新增管理员：财务'],
]

const kept = records(() => ({
  /** Newest first. */
  log: Array.from({ length: 26 }, (_, index): LogRecord => {
    const [userid, remark] = EVENTS[index % EVENTS.length]!
    return {
      station: 801,
      stime: daysBack(index * 3 + 2, index + 1),
      opuserid: HEAD,
      userid,
      remark,
    }
  }),
}))

function note(
  station: StationRecord,
  { id: opuserid }: UserRecord,
  userid: number,
  remark: string,
) {
  kept.log.unshift({ station: station.id, stime: seconds(), opuserid, userid, remark })
}

const userOf = (userid: number) => db.users.find(({ id }) => id === userid)!

/**
 * A member's data for another member. Only the member and the head see the credit score. Others see whether there is
 * one.
 */
function asSent(
  station: StationRecord,
  { userid, ...rights }: Member,
  viewer: UserRecord,
): StationMember {
  const { nickname, avatar, phone } = userOf(userid)
  const { isverify = 0, status = 0, zmscore = 0, iszmchk = 0 } = verificationOf(userid) ?? {}
  const mayKnow = viewer.id === userid || viewer.id === station.userid
  return {
    ...rights,
    userid,
    edits: editsOf('member', userid),
    user: { userid, nick: nickname, avatar },
    issuper: Number(userid === station.userid),
    phone: phone && maskPhone(phone),
    isverify,
    status,
    zmscore: mayKnow ? zmscore : Math.min(zmscore, 1),
    iszmchk,
    zmattchs: Number(!!creditOf(userid)?.zmattchs),
  }
}

/**
 * Whether a user can't join another station. A refused application doesn't bind its author, unless it has a project
 * that is online.
 */
export function isBound(userid: number): boolean {
  const own = stationOfUser(userid)
  if (own?.status !== REFUSED) return !!own
  return projectsOf(own.id).some(({ status }) => status === ONLINE)
}

/** Finds the administrator to change. The head can't be changed. */
function administrator(station: StationRecord, sent: unknown): Member {
  const userid = number(sent)
  const found = station.members.find((member) => member.userid === userid)
  return found && userid !== station.userid ? found : refuse('该用户不是粉丝站管理员')
}

const role = (sent: unknown) => (isRole(number(sent)) ? number(sent) : refuse('请选择管理员的角色'))

/** Ids and phone numbers must match completely. Otherwise they could be guessed digit by digit. */
function findUsers(query: string): UserRecord[] {
  if (!query) return []
  const words = query.toLowerCase()
  return db.users.filter(
    (user) =>
      !isDeletedAccount(user) &&
      (String(user.id) === query ||
        user.phone === query ||
        user.nickname.toLowerCase().includes(words)),
  )
}

/** Minimum number of supervisors for safe withdrawal, so that nobody can decide alone. */
const LEAST = 2

type Team = Pick<StationRecord, 'members'>

/** Supervisors with a verified identity. Others can't decide on withdrawals yet. */
const supervisorsOf = ({ members }: Team): number[] =>
  members
    .filter(({ userid, isfinance }) => isfinance && isVerified(userid))
    .map(({ userid }) => userid)

/** Number of different people among the supervisors. Two accounts of one person count once. */
const watchers = (team: Team) => new Set(supervisorsOf(team).map(idNumberOf)).size

/** Returns the supervisors, who all have to approve a withdrawal. Refuses the request if there are too few. */
export function requireSupervisors(team: Team): number[] {
  const ready = supervisorsOf(team)
  if (ready.length < LEAST) refuse(`至少增加${LEAST}个监督人且需要绑定实名认证`)
  return watchers(team) < LEAST ? refuse('监督人需为不同的人，同一身份证的账号只算一个') : ready
}

/** The open withdrawals from all projects of a station. */
export const pendingWithdrawals = ({ id }: StationRecord) =>
  projectsOf(id)
    .flatMap((project) => withdrawalsOf('project', project.id))
    .filter(isOpen)

/**
 * Changes the members. With safe withdrawal on, enough supervisors must remain. Withdrawals that wait for a removed
 * supervisor fail and have to be requested again.
 */
function changeMembers(station: StationRecord, members: Member[]) {
  if (station.isnotify && watchers({ members }) < LEAST) {
    refuse(`安全提现开启期间至少保留${LEAST}个监督人`)
  }
  setMembers(station, members)
  const stays = (userid: number) => members.some((row) => row.userid === userid && row.isfinance)
  for (const row of pendingWithdrawals(station)) {
    const isStuck = row.supervisors.some(({ userid }) => awaits(row, userid) && !stays(userid))
    if (isStuck) failWithdrawal(row, '提现监督人有变动，请重新申请')
  }
}

/**
 * Makes a user the head on behalf of staff. If too few supervisors remain, turns safe withdrawal off and notifies the
 * new head.
 */
export function handOver(station: StationRecord, head: UserRecord) {
  makeHead(station, head.id)
  if (!station.isnotify || watchers(station) >= LEAST) return
  station.isnotify = 0
  note(station, head, head.id, '监督人不足，安全提现已关闭')
  const about = `换届后「${station.name}」的监督人不足${LEAST}位，请重新设置监督人并开启`
  sendNotice(head.id, '安全提现已关闭', about, '/pages/idols/station/safety')
}

function setSupervisors({ me, body }: Call) {
  const station = requireStation(me.id, 'S003')
  const isfinance = number(body.isfinance) ? 1 : 0
  const userids = [body.userids].flat().map(number)
  const chosen = station.members.filter(({ userid }) => userids.includes(userid))
  if (!chosen.length) refuse('请选择监督人')
  for (const { userid } of isfinance ? chosen : []) {
    const { phone, nickname } = userOf(userid)
    if (!phone) refuse(`管理员[${nickname}]未绑定手机号，无法设置为监督人`)
  }
  const members = station.members.map((member) =>
    chosen.includes(member) ? { ...member, isfinance } : member,
  )
  changeMembers(station, members)
  for (const { userid } of chosen) {
    note(station, me, userid, isfinance ? '设置为提现监督人' : '取消提现监督人')
    if (!isfinance) continue
    const about = `${station.name}邀请您监督应援经费的提现`
    sendNotice(userid, '财务监督人邀请', about, '/pages/idols/station/audit_financeStaff')
  }
}

area({
  '/idols/teamer': ({ me }) => {
    const station = requireStation(me.id)
    return { list: station.members.map((member) => asSent(station, member, me)) }
  },

  '/idols/teamer/logger': ({ me, body }) => {
    const { id } = stationOfHead(me.id)
    const rows = kept.log.filter(({ station }) => station === id)
    const list = page(rows, body).map(({ stime, opuserid, userid, remark }): StationLogEntry => ({
      stime,
      opuser: { nick: userOf(opuserid).nickname },
      user: { nick: userOf(userid).nickname },
      remark,
    }))
    return { list }
  },

  '/idols/teamer/search': ({ me, body }) => {
    stationOfHead(me.id)
    const found = findUsers(text(body.query).trim())
    return {
      list: page(found, body).map(({ id, nickname, avatar }): FoundUser => ({
        id,
        nickname,
        avatar,
      })),
    }
  },

  '/idols/teamer/adduser': ({ me, body }) => {
    const station = stationOfHead(me.id)
    const user = db.users.find(({ id }) => id === number(body.userid))
    if (!user || isDeletedAccount(user)) refuse('用户不存在')
    const { id: userid, nickname } = user
    if (isBound(userid)) refuse(`${nickname}已经是粉丝站成员`)
    leaveRefused(userid)
    station.members.push({
      userid,
      role: role(body.role),
      access: onlyRights(body.access),
      isfinance: 0,
    })
    note(station, me, userid, '新增管理员')
    const about = `您已成为「${station.name}」的管理员，可查看您的权限`
    sendNotice(userid, '您已加入粉丝站', about, '/pages/mine/station/index')
  },

  '/idols/teamer/edituser': (call) => {
    const { me, body } = call
    const station = stationOfHead(me.id)
    const member = administrator(station, body.userid)
    const grant = { role: role(body.role), access: onlyRights(body.access) }
    const changes = changeText(member, grant)
    edit('member', member.userid, call, () => Object.assign(member, grant))
    if (changes) note(station, me, member.userid, changes)
  },

  '/idols/teamer/deluser': ({ me, body }) => {
    const station = stationOfHead(me.id)
    const gone = administrator(station, body.userid)
    const members = station.members.filter((member) => member !== gone)
    changeMembers(station, members)
    note(station, me, gone.userid, '删除管理员')
  },

  '/idols/teamer/finance': setSupervisors,

  '/idols/teamer/isnotify': ({ me, body }) => {
    const station = requireStation(me.id, 'S002')
    const isnotify = number(body.issafe) ? 1 : 0
    if (isnotify) requireSupervisors(station)
    station.isnotify = isnotify
    note(station, me, me.id, isnotify ? '开启安全提现' : '关闭安全提现')
  },
})
