/*
 * Serves the council pages of the app and the staff desk that decides on requests by council
 * stations. The supervising paths first resolve the caller's station through `councilStation`, or
 * through `councilOfHead` where only the head may act, and the star of that station limits what
 * they can reach. Requests wait in `kept.requests` until `decide` removes them and sends a notice.
 * Seats are held in `councilSeats`, and the only change made to them here is a new application.
 */
import type {
  Complaint,
  CouncilMember,
  Oversight,
  WatchedStation,
} from '@/areas/station/councilSrv'
import { OPERATIONS } from '@/areas/station/oversight'
import { dateStr, DAY } from '@/libs/core/dates'
import { addMoney } from '@/libs/core/money'
import { area, number, page, refuse, text, typedText, type Call } from '../../core/area'
import { seconds } from '../../core/clock'
import { db, nextId, records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { joinsOf, projectsOf } from '../funding/projects'
import { findTickets } from '../help/tickets'
import { sendNotice } from '../user/notices'
import { applyForSeat, hasApplied, isOnCouncil } from './councilSeats'
import {
  requireStation,
  findStation,
  stationOfUser,
  stationOfHead,
  stationsOfStar,
  type StationRecord,
} from './stations'

/** The council of a star: stations that supervise the star's other stations. */

const DAYS = 30
/** Complaints older than this don't count. */
const TERM = 90 * DAY

/**
 * Exists only while it waits for a decision, so it needs no status.
 */
interface OversightRequest {
  id: number
  /** Ids of the station that asks, and of the station that it wants to act on. */
  by: number
  sid: number
  optype: string
  remark: string
  thumbs: string[]
}

const kept = records(() => ({ requests: [] as OversightRequest[] }))

function councilStation({ me }: Call): StationRecord {
  const station = requireStation(me.id)
  return isOnCouncil(station.id) ? station : refuse('您的粉丝站还不是理事站')
}

/**
 * The council check runs first, so members of a station off the council get that refusal, whether
 * or not they are its head.
 */
function councilOfHead(call: Call): StationRecord {
  const station = councilStation(call)
  return station.userid === call.me.id ? station : refuse('您非粉丝站站长,无法操作')
}

/** Whether a user is a member of a council station of the same star as the given station. */
export function watchesOver(userid: number, sid = 0): boolean {
  const own = stationOfUser(userid)
  // An unknown `sid` gives undefined here, which equals no star id, so the answer is false.
  return !!own && isOnCouncil(own.id) && own.starid === findStation(sid)?.starid
}

/** Complaints about a station, newest first. Guarantee claims don't count as complaints. */
const complaintsAbout = (station: StationRecord) =>
  findTickets(({ sid, step }) => sid === station.id && !step)

/**
 * Adds up the money of all joins in the stations' projects by day and returns the last 30 days,
 * oldest first.
 */
function moneyOf(stations: StationRecord[]): Oversight['payStats'] {
  const joins = stations.flatMap(({ id }) => projectsOf(id)).flatMap(joinsOf)
  const sums = new Map<string, number>()
  for (const { stime, money } of joins) {
    // The key includes the year, unlike the label below. Otherwise money from the same date a year
    // earlier would be added in.
    const day = dateStr(stime, 'Ymd')
    sums.set(day, addMoney(sums.get(day) ?? 0, money))
  }
  const daily = Array.from({ length: DAYS }, (_, index) => {
    // Index 0 is 29 days ago and index 29 is today. Days without money get 0, so the list has no
    // gaps.
    const day = seconds() - (DAYS - 1 - index) * DAY
    return { name: dateStr(day, 'm-d'), value: sums.get(dateStr(day, 'Ymd')) ?? 0 }
  })
  return { daily }
}

const toWatched = ({ id, name, avatar }: StationRecord): WatchedStation => ({ id, name, avatar })

/**
 * `dtevent` also looks up its target here, so a station can't request an operation on itself or on
 * a station of another star.
 */
const others = (own: StationRecord) => stationsOfStar(own.starid).filter(({ id }) => id !== own.id)

area({
  /** Public list of the council stations, followed by the applicants. */
  '/idols/council/members': ({ body }) => {
    const list = stationsOfStar(number(body.starid))
      .filter(({ id }) => isOnCouncil(id) || hasApplied(id))
      .map(({ id, userid, avatar }): CouncilMember => ({
        id,
        userid,
        avatar,
        status: Number(isOnCouncil(id)),
      }))
    // Status 1 comes before 0. The sort is stable, so stations with the same status keep their
    // order.
    return { list: list.sort((one, other) => other.status - one.status) }
  },

  '/idols/council/apply': ({ me, body }) => {
    const { id } = stationOfHead(me.id)
    if (isOnCouncil(id)) refuse('您的粉丝站已是理事站')
    if (hasApplied(id)) refuse('理事申请正在审核中')
    const sent = Array.isArray(body.remarks) ? body.remarks : []
    // Links are numbered before blank ones are dropped, so an error names the field as sent: in
    // ['', 'x'], the second link is still 活动链接2.
    const links = sent
      .map((link, index) => typedText(link, 500, `活动链接${index + 1}`))
      .filter(Boolean)
    if (!links.length) refuse('请填写活动链接')
    // Extra links are dropped without an error, but only after their length was checked too.
    applyForSeat(id, links.slice(0, 3))
  },

  '/idols/council/apstatus': (call) => {
    const { id } = councilOfHead(call)
    // Decided requests are removed from the list, so these are the operations that can't be
    // requested again yet.
    return { optypes: kept.requests.filter(({ by }) => by === id).map(({ optype }) => optype) }
  },

  '/idols/council/main': (call): Oversight => {
    // Includes the caller's own station, so its money and complaints are part of the overview.
    const stations = stationsOfStar(councilOfHead(call).starid)
    const ranking = stations.map((station) => {
      const recent = complaintsAbout(station).filter(({ addtime }) => addtime > seconds() - TERM)
      const { id: sid, ...shown } = toWatched(station)
      return { sid, ...shown, nsize: recent.length }
    })
    return {
      payStats: moneyOf(stations),
      evtSites: ranking.filter(({ nsize }) => nsize).sort((one, other) => other.nsize - one.nsize),
    }
  },

  '/idols/council/events': (call) => {
    const { starid } = councilStation(call)
    // Searches only the star's own stations, so the id of another star's station is refused like
    // an unknown one.
    const station = stationsOfStar(starid).find(({ id }) => id === number(call.body.sid))
    const rows = station ? complaintsAbout(station) : refuse('应援站不存在')
    const list = page(rows, call.body).map(({ id, title, data, addtime, status }): Complaint => ({
      id,
      title,
      data,
      addtime,
      status,
    }))
    return { list }
  },

  '/idols/council/sites': (call) => {
    const words = text(call.body.query).trim()
    // An empty query is part of every name and therefore lists all the other stations.
    const found = others(councilOfHead(call)).filter(({ name }) => name.includes(words))
    return { list: page(found, call.body).map(toWatched) }
  },

  '/idols/council/dtevent': (call) => {
    const { body } = call
    const own = councilOfHead(call)
    const optype = text(body.optype)
    // Cut to nine before the files are checked, so a tenth picture is ignored even if it doesn't
    // exist.
    const thumbs = Array.isArray(body.thumbs) ? body.thumbs.map(text).slice(0, 9) : []
    const watched = others(own).find(({ id }) => id === number(body.sid))
    if (!watched) refuse('请选择后援站')
    // `Object.hasOwn` also rejects inherited names such as 'toString', which a plain lookup would
    // accept. The desk and the notice rely on a known operation for their texts.
    if (!Object.hasOwn(OPERATIONS, optype)) refuse('没有这种权限')
    // The target doesn't matter here: while operation '2' is pending for station 802, the same
    // station can't request '2' for 804 either.
    if (kept.requests.some((row) => row.by === own.id && row.optype === optype)) {
      refuse('该权限正在审核中')
    }
    if (!thumbs.every((path) => db.files.has(path))) refuse('请重新上传图片')
    const remark = typedText(body.remark, 10_000)
    const id = nextId('oversight')
    // Stored after all checks, so a refused request leaves nothing behind.
    kept.requests.push({ id, by: own.id, sid: watched.id, optype, remark, thumbs })
  },
})

/** Notifies the council station of the decision. Staff carry out approved operations themselves. */
const decide =
  (outcome: string) =>
  ({ id }: Record<string, string>) => {
    const request = kept.requests.find((row) => row.id === Number(id))
    // A second click on a decided row ends here, so the station isn't notified twice.
    if (!request) return
    kept.requests = kept.requests.filter((row) => row !== request)
    const { userid, starid } = findStation(request.by)!
    const about = `“${OPERATIONS[request.optype]}”（${findStation(request.sid)!.name}）`
    const link = `/pages/mine/station/COUNCIL/index?starid=${starid}`
    sendNotice(userid, `权限申请${outcome}`, `您申请的${about}${outcome}`, link)
  }

addDesk('oversight', {
  title: '理事站权限申请',
  rows: () =>
    kept.requests.map(({ id, by, sid, optype, remark }) => ({
      id,
      text: `${findStation(by)!.name} → ${findStation(sid)!.name} · ${OPERATIONS[optype]} · ${remark || '无理由'}`,
      actions: ['同意', '拒绝'],
    })),
  actions: { 同意: decide('已通过'), 拒绝: decide('未通过') },
})
