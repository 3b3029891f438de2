import { stationType } from '@/libs/constants'
import type { SentStation, StationPapers } from '@/state/userRecord'
import { area, number, refuse, refuseAccess, text } from '../../core/area'
import { art, db, idOf, nextId, onAccountDeletion, records } from '../../core/db'
import { editsOf } from '../../core/edits'
import { addDesk } from '../../core/operator'
import { holdsWords, isSameName, nameFrom } from '../account/sameName'
import { findStars, starOf } from '../star/stars'
import { sendNotice } from '../user/notices'
import { hasApplied, isOnCouncil, linksOf, freeSeat, takeSeat } from './councilSeats'
import { HEAD_ROLE } from './rights'

/** Fan stations with their certification, and checks of their members' rights. */

const IN_REVIEW = 0
export const CERTIFIED = 1
export const REFUSED = 2

export type Member = NonNullable<SentStation['role']>

type Marks = 'uidstr' | 'didstr' | 'tidstr' | 'qidstr'
type Seat = 'isCouncil' | 'isCouncilWaitCheck'
export interface StationRecord extends Omit<
  SentStation,
  'attchs' | 'issuper' | 'role' | Marks | Seat
> {
  papers: StationPapers
  /** The head comes first. */
  members: Member[]
}

/** Rights of the head before the station is certified. Afterwards the head has all rights, regardless of this list. */
const IN_REVIEW_RIGHTS = ['O001', 'O003', 'F004', 'F007']

const member = (userid: number, role: number, access: string[], isfinance = 0): Member => ({
  userid,
  role,
  access,
  isfinance,
})

/** Platforms by number. Each is also the field of the papers that holds the link. */
const PLATFORMS = ['weibo', 'tieba', 'douyin', 'qqbuluo'] as const

const apply = (userid: number, fields: Partial<StationRecord>): StationRecord => ({
  id: nextId('station', 801),
  userid,
  starid: 0,
  star: '',
  name: '',
  desc: '',
  avatar: '',
  status: IN_REVIEW,
  pftype: 0,
  weibo: '',
  papers: {},
  members: [member(userid, HEAD_ROLE, IN_REVIEW_RIGHTS)],
  isnotify: 0,
  ...fields,
})

/** Administrators of the first station. One of them has no phone number. */
const [FINANCE, PLANNER, DESIGNER] = [idOf('阿柚'), idOf('北北'), idOf('拾光')]

const LINK = 'https://weibo.example/linxia-station'
const PLANET = 'https://douyin.example/linxia-planet'
const ISLAND = 'https://weibo.example/zhouyu-island'

/** A sample station whose head never signs in. */
const distant = (userid: number, name: string, emoji: string, desc: string) => {
  const weibo = `https://weibo.example/${emoji}`
  const thumb = art(emoji)
  return apply(userid, {
    starid: 1,
    star: '林夏',
    name,
    desc,
    avatar: thumb,
    status: CERTIFIED,
    weibo,
    papers: { star: '林夏', starid: 1, thumb, weibo: { link: weibo } },
  })
}

const stations = records(() => ({
  list: [
    apply(idOf('林夏应援站'), {
      starid: 1,
      star: '林夏',
      name: '林夏应援站',
      desc: '陪林夏走过的第四年，每一笔都公开',
      avatar: art('sunflower'),
      status: CERTIFIED,
      weibo: LINK,
      papers: { star: '林夏', starid: 1, thumb: art('sunflower'), weibo: { link: LINK } },
      members: [
        member(idOf('林夏应援站'), HEAD_ROLE, IN_REVIEW_RIGHTS),
        member(FINANCE, 1, ['F001', 'F002', 'F005', 'F006', 'S001'], 1),
        member(PLANNER, 2, ['F001', 'F004', 'S001'], 1),
        member(DESIGNER, 3, ['O003']),
      ],
    }),
    apply(idOf('林夏的小行星'), {
      starid: 1,
      star: '林夏',
      name: '林夏的小行星',
      desc: '小小的站，认真做应援',
      avatar: art('ringed-planet'),
      status: CERTIFIED,
      pftype: 2,
      weibo: PLANET,
      papers: { star: '林夏', starid: 1, thumb: art('ringed-planet'), douyin: { link: PLANET } },
    }),
    apply(idOf('周屿的岛'), {
      starid: 2,
      star: '周屿',
      name: '周屿的岛',
      desc: '每一座岛都有灯塔',
      avatar: art('desert-island'),
      status: CERTIFIED,
      weibo: ISLAND,
      papers: { star: '周屿', starid: 2, thumb: art('desert-island'), weibo: { link: ISLAND } },
    }),
    distant(idOf('林夏全国后援会'), '林夏全国后援会', 'classical-building', '各地粉丝的家'),
    distant(idOf('夏日来信'), '夏日来信', 'love-letter', '每月给林夏写一封信'),
  ],
}))

/** The station that a user belongs to, as head or administrator. */
export const stationOfUser = (userid: number) =>
  stations.list.find(({ members }) => members.some((row) => row.userid === userid))

export const findStation = (id: number) => stations.list.find((row) => row.id === id)

export const stationById = (id: number): StationRecord => findStation(id) ?? refuse('应援站不存在')

export const certifiedStations = () => stations.list.filter(({ status }) => status === CERTIFIED)

/** The certified stations of a star. */
export const stationsOfStar = (starid: number) =>
  certifiedStations().filter((row) => row.starid === starid)

/** The station that a user heads, certified or not. */
export const headedBy = (userid: number) => stations.list.find((row) => row.userid === userid)

export const NAME_RESERVED = '不能使用明星、其他粉丝站或客服的名称,请更换'

/** Whether a name is taken by a star, customer service, or another certified station. */
export const isReservedName = (name: string, own?: StationRecord) =>
  holdsWords(name, '客服') ||
  findStars().some(({ star, status }) => status === 1 && isSameName(star, name)) ||
  certifiedStations().some((station) => station !== own && isSameName(station.name, name))

/** Whether a user belongs to a certified station. */
export const isCertified = (userid: number) => stationOfUser(userid)?.status === CERTIFIED

/** Links to the platform on which the station has been certified. */
export function marksOf({ status, pftype, weibo }: StationRecord): Record<Marks, string> {
  const on = (platform: (typeof PLATFORMS)[number]) =>
    status === CERTIFIED && PLATFORMS[pftype] === platform ? weibo : ''
  return { uidstr: on('weibo'), didstr: on('douyin'), tidstr: on('tieba'), qidstr: on('qqbuluo') }
}

/** Whether a station is on the council of its star, or has applied. */
const seatOf = ({ id }: StationRecord): Record<Seat, number> => ({
  isCouncil: Number(isOnCouncil(id)),
  isCouncilWaitCheck: Number(hasApplied(id)),
})

/** The user's station with this user's own rights. */
export function toOwnStation(userid: number): SentStation | null {
  const station = stationOfUser(userid)
  if (!station) return null
  const { papers, members, ...record } = station
  return {
    ...record,
    ...marksOf(station),
    ...seatOf(station),
    edits: editsOf('station', station.id),
    attchs: JSON.stringify(papers),
    issuper: station.userid === userid && station.status === CERTIFIED,
    role: members.find((row) => row.userid === userid),
  }
}

/** Members with a right: the head of a certified station, and administrators who were given it. */
export const usersWithRight = (code: string, { userid: head, status, members }: StationRecord) =>
  members
    .filter(
      ({ userid, access }) => (userid === head && status === CERTIFIED) || access.includes(code),
    )
    .map(({ userid }) => userid)

/** Whether a user has any of these rights in a station. */
export const hasRight = (userid: number, station: StationRecord, ...codes: string[]) =>
  codes.some((code) => usersWithRight(code, station).includes(userid))

/**
 * Refuses members of a station who have none of these rights. Users without a station pass, because the same requests
 * also serve a single user, for example for identity verification.
 */
export function requireRight(userid: number, ...codes: string[]) {
  const station = stationOfUser(userid)
  if (station && !hasRight(userid, station, ...codes)) refuseAccess()
}

/** Returns the user's station. Refuses users without a station, or without any of the given rights. */
export function requireStation(userid: number, ...codes: string[]): StationRecord {
  const station = stationOfUser(userid) ?? refuseAccess('您还没有应援站')
  if (codes.length) requireRight(userid, ...codes)
  return station
}

/** Returns the user's station if it is certified and the user has the right. */
export function requireCertifiedStation(userid: number, code: string): StationRecord {
  const station = requireStation(userid, code)
  return station.status === CERTIFIED ? station : refuse('您的应援站通过认证后才能使用福利社')
}

/** Returns the certified station that the user heads, or refuses the request. */
export function stationOfHead(userid: number): StationRecord {
  const station = requireStation(userid)
  return isCertified(userid) && station.userid === userid
    ? station
    : refuse('您非粉丝站站长,无法操作')
}

area({
  '/user/site/certify': ({ me, body }) => {
    const before = stationOfUser(me.id)
    if (before?.status === CERTIFIED) refuse('您的应援站已通过认证')
    requireRight(me.id, 'O003')
    const name = nameFrom(body.name)
    const link = text(body.weibo).trim()
    const pftype = number(body.pftype)
    const thumb = text(body.thumb)
    const star = starOf(body.starid, '请选择明星')
    const platform = PLATFORMS[pftype] ?? refuse('请选择所属平台')
    if (!name || name.length > 64) refuse('粉丝站名称不允许为空')
    if (isReservedName(name, before)) refuse(NAME_RESERVED)
    if (!link.includes('http')) refuse('请输入对应平台完整地址')
    if (!db.files.has(thumb) && thumb !== before?.papers.thumb) refuse('请上传平台截图')
    const fields = {
      name,
      pftype,
      weibo: link,
      starid: star.id,
      star: star.star,
      avatar: me.avatar,
      status: IN_REVIEW,
      papers: { star: star.star, starid: star.id, thumb, [platform]: { link } },
    }
    if (before) Object.assign(before, fields)
    else stations.list.push(apply(me.id, fields))
  },
})

/** Removes a user from their refused application, so that they can join another station or delete their account. */
export function leaveRefused(userid: number) {
  const own = stationOfUser(userid)
  if (own?.status === REFUSED) own.members = []
}

onAccountDeletion(({ id }) => leaveRefused(id))

type Departure = (userid: number, station: StationRecord) => void
const departures: Departure[] = []

/** Registers what an area does when a member leaves a station. */
export const onLeave = (work: Departure) => void departures.push(work)

/** Replaces the members of a station, and runs the `onLeave` handlers for those who were removed. */
export function setMembers(station: StationRecord, members: Member[]) {
  const gone = station.members.filter((row) => !members.some(({ userid }) => userid === row.userid))
  station.members = members
  for (const { userid } of gone) for (const work of departures) work(userid, station)
}

/** Makes a user the head of a station. The former head is removed from it. */
export function makeHead(station: StationRecord, userid: number) {
  leaveRefused(userid)
  const others = station.members.filter((row) => ![userid, station.userid].includes(row.userid))
  // A supervisor stays one as head. Otherwise there might be none left.
  const { isfinance } = station.members.find((row) => row.userid === userid) ?? {}
  station.userid = userid
  setMembers(station, [member(userid, HEAD_ROLE, IN_REVIEW_RIGHTS, isfinance), ...others])
}

/** Finds a certified station by name. An exact match comes before a partial one. */
export function findByName(words: string) {
  const certified = certifiedStations()
  return (
    certified.find(({ name }) => name === words) ??
    certified.find(({ name }) => name.includes(words))
  )
}

const REVIEW = ['审核中', '已认证', '已拒绝']

const decide =
  (status: number, title: string, msg: string) =>
  ({ id }: Record<string, string>) => {
    const found = stations.list.find((row) => row.id === Number(id))
    if (!found) return
    // Two applicants may have chosen the same name.
    if (status === CERTIFIED && isReservedName(found.name, found)) refuse(NAME_RESERVED)
    Object.assign(found, { status, memo: status === REFUSED ? msg : '' })
    sendNotice(found.userid, title, msg, '/pages/site-certify')
  }

function actionsFor({ id, status }: StationRecord): string[] {
  if (status === IN_REVIEW) return ['通过', '拒绝']
  if (hasApplied(id)) return ['同意理事申请', '拒绝理事申请']
  return status === CERTIFIED && !isOnCouncil(id) ? ['设为理事站'] : []
}

function stateOf({ id, status }: StationRecord): string {
  if (isOnCouncil(id)) return '理事站'
  return hasApplied(id) ? `申请理事站 ${linksOf(id).join(' ')}` : REVIEW[status]!
}

/** Decides on a seat on the council, and notifies the head of the station. */
const seat =
  (decide: (sid: number) => void, title: string, msg: string) =>
  ({ id }: Record<string, string>) => {
    const station = findStation(Number(id))
    if (!station) return
    decide(station.id)
    const link = `/pages/mine/station/COUNCIL/explain?starid=${station.starid}`
    sendNotice(station.userid, title, msg, link)
  }
const admit = seat(takeSeat, '理事申请通过', '您的粉丝站已成为理事站，可以进入理事管理后台')

addDesk('stations', {
  title: '应援站',
  rows: () =>
    stations.list.map((station) => ({
      id: station.id,
      text: `${station.name} · ${station.star} · ${stationType[station.pftype]?.name} · ${stateOf(station)}`,
      actions: actionsFor(station),
    })),
  actions: {
    通过: decide(CERTIFIED, '应援站认证通过', '您的应援站已通过认证，快去发起第一个应援吧'),
    拒绝: decide(REFUSED, '应援站认证未通过', '平台截图与应援站不符，请修改后重新提交'),
    设为理事站: admit,
    同意理事申请: admit,
    拒绝理事申请: seat(
      freeSeat,
      '理事申请未通过',
      '提交的材料不足以说明影响力，可以补充后再次申请',
    ),
  },
})
