import type { Contender, SplashRights } from '@/areas/funding/openSrv'
import { GOODS, ONLINE, REFUSED, type JoinCertificate } from '@/areas/funding/projectRecord'
import { closingTime, NEEDED } from '@/areas/funding/splashDay'
import { dateStr, DAY, formatDate } from '@/libs/core/dates'
import { area, number, refuse, text, timeOf } from '../../core/area'
import { calendar } from '../../core/calendar'
import { onClockTick, seconds } from '../../core/clock'
import { db, publicProfile, records } from '../../core/db'
import { splashDays } from '../home/homeData'
import { notifyUsers, NOTICES } from '../order/news'
import { findStar } from '../star/stars'
import { requireStation, stationOfUser, stationById, usersWithRight } from '../station/stations'
import { onLaunch } from './launching'
import { funding, joinsOf, ownProject, projectOf, type StoredProject } from './projects'
import { splashSupport } from './splashSamples'

/** Days on the splash screen. Projects with a `reserve` compete for that day by their number of supporters. */

const MONTHS = 12
/** Maximum number of days per star and year, and the minimum number of days between application and splash day. */
const MOST_DAYS = 3
const AHEAD = 3

/** The right to upload the pictures for a day. */
const PICTURES = 'F004'

const symdOf = (time: number) => Number(dateStr(time, 'Ymd'))
const closesAt = (day: number) => timeOf(closingTime(day))

/** Returns the projects that compete for a day, with their supporters up to the deadline. The first one leads. */
function contendersFor(day: number) {
  const closes = closesAt(day)
  return funding.projects
    .filter(({ reserve, status }) => reserve === day && status === ONLINE)
    .map((project) => ({
      project,
      joinstat: joinsOf(project).filter(({ stime }) => stime <= closes).length,
    }))
    .sort((one, other) => other.joinstat - one.joinstat || one.project.id - other.project.id)
}

/** Returns the winner of a day, after the deadline. */
function winnerOf(day: number): StoredProject | undefined {
  const [first] = closesAt(day) <= seconds() ? contendersFor(day) : []
  return first && first.joinstat > NEEDED ? first.project : undefined
}

/* Launching. */

/** Returns the days that a star has had or applied for within a year. */
const daysOf = (starid: number) =>
  new Set(
    funding.projects
      .filter(({ sid, status }) => status !== REFUSED && stationById(sid).starid === starid)
      .map(({ reserve }) => reserve)
      .filter((day) => day > symdOf(seconds() - 365 * DAY)),
  )

function freeDay(sent: unknown, starid: number): number {
  const day = number(text(sent).replaceAll('-', ''))
  const offered = calendar(MONTHS).flatMap(({ list }) => list.map(({ symd }) => Number(symd)))
  if (!offered.includes(day)) refuse('选择的日期不可用')
  if (day < symdOf(seconds() + AHEAD * DAY)) refuse('选择的日期只能是3天之后')
  if (winnerOf(day)) refuse('选择的日期不可用')
  const days = daysOf(starid)
  if (days.size >= MOST_DAYS && !days.has(day)) refuse('每个明星每年最多申请3个开屏')
  return day
}

/** The service sets price, end and goods itself, so that every support has the same price and nobody is excluded. */
onLaunch('splash', ({ me, body }, before) => {
  const reserve = before?.reserve ?? freeDay(body.reserve, requireStation(me.id).starid)
  return {
    ostype: GOODS,
    reserve,
    expire: closesAt(reserve),
    privacy: 0,
    isremark: 0,
    goods: before?.goods ?? [splashSupport(text(body.ads))],
  }
})

/* The competition. */

const starOf = ({ sid }: StoredProject) => findStar(stationById(sid).starid)!

const pictures = records(() => ({
  /** Pictures by day. */
  days: new Map<number, { ads: string; lads: string; star: string }>(),
  /** Days whose winners have been notified. */
  told: new Set<number>(),
}))

splashDays.won = () =>
  [...pictures.days].map(([day, won]) => ({ ...won, stime: timeOf(`${formatDate(day)} 00:00`) }))

/** Notifies the winner of a day. Only the evening before is left to upload the pictures. */
onClockTick(() => {
  for (const project of funding.projects) {
    const { id, sid, title, reserve } = project
    if (reserve < symdOf(seconds()) || pictures.told.has(reserve)) continue
    if (winnerOf(reserve) !== project) continue
    pictures.told.add(reserve)
    const about = { order: `「${title}」`, more: formatDate(reserve) }
    const page = `/pages/idols/coopen_up?id=${id}`
    notifyUsers(NOTICES.splashWon.assignees, usersWithRight(PICTURES, stationById(sid)), {
      ...about,
      page,
    })
  }
})

/** Returns the next day that a station has won. */
const wonBy = (sid: number) =>
  funding.projects
    .filter((project) => project.sid === sid && project.reserve >= symdOf(seconds()))
    .sort((one, other) => one.reserve - other.reserve)
    .find((project) => winnerOf(project.reserve) === project)

area({
  '/coopen/reserve': () => ({
    data: calendar(MONTHS).map((month) => ({
      ...month,
      list: month.list.map((day) => {
        const symd = Number(day.symd)
        const isreserve = winnerOf(symd) ? 2 : Number(contendersFor(symd).length > 0)
        return { ...day, isreserve }
      }),
    })),
  }),

  '/coopen/check': ({ me }): SplashRights => {
    const station = stationOfUser(me.id)
    if (!station) return { sitem: null, islimit: false }
    const won = wonBy(station.id)
    return {
      sitem: won ? { id: won.id, reserve: won.reserve } : null,
      islimit: daysOf(station.starid).size >= MOST_DAYS,
    }
  },

  '/coopen/joinStar': ({ body }) => ({
    stars: contendersFor(number(body.symd)).map(({ project, joinstat }): Contender => {
      const { star, avatar } = starOf(project)
      return { id: project.id, star, avatar, joinstat }
    }),
  }),

  /** The link shows everybody who supported the project. */
  '/idols/join/certify': ({ body }): { order: JoinCertificate } => {
    const [id, userid] = text(body.s).split(';').map(Number)
    const project = projectOf(id)
    const join = joinsOf(project).find((row) => row.userid === userid)
    if (!project.reserve || !userid || !join) refuse('凭证不存在')
    const { title, ads } = project
    const { name: nickname, avatar } = stationById(project.sid)
    const user = publicProfile(userid)
    return {
      order: {
        id: join.orderid,
        // Not the order number, because that one can be used to look up the buyer.
        sn: `${dateStr(join.stime, 'Ymd')}${join.orderid}`,
        stime: dateStr(join.stime, 'Y-m-d h:i:s'),
        user,
        station: { nickname, avatar },
        acts: { title, ads },
        items: project.goods.map(({ name, icon }) => ({ name, ads: icon })),
        sharetext: `${user.nick}支持了「${title}」`,
      },
    }
  },

  '/coopen/setads': ({ me, body }) => {
    const project = ownProject(me, body.id, PICTURES)
    const { reserve } = project
    if (!reserve || winnerOf(reserve) !== project) refuse('您暂未获得该日开屏')
    if (reserve < symdOf(seconds())) refuse(`${formatDate(reserve)}的开屏已经结束`)
    const [ads, lads] = [text(body.ads), text(body.lads)]
    if (!db.files.has(ads) || !db.files.has(lads)) refuse('请上传开屏图')
    pictures.days.set(reserve, { ads, lads, star: starOf(project).star })
  },
})
