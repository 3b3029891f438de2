import type { Curves, GroupActivity, GroupProject, Standing } from '@/areas/funding/pkgroupSrv'
import { BATTLE, ONLINE, type Battle } from '@/areas/funding/projectRecord'
import { dateStr, DAY, HOUR, minuteText } from '@/libs/core/dates'
import { addMoney } from '@/libs/core/money'
import { area, number, page, refuse, text, timeOf, type Body, type Call } from '../../core/area'
import { seconds } from '../../core/clock'
import { nextId } from '../../core/db'
import { edit } from '../../core/edits'
import { requireStation, stationById } from '../station/stations'
import { isSameMinute, notifyLaunchers, onLaunch, saleFields, termOf, type Term } from './launching'
import { donationOf, funding, hasEnded, joinsOf, ownProject, type StoredProject } from './projects'

/** Team battles: projects for the same star that share a code, a start and an end. */

/** Returns the projects with a code in the order in which they joined. The first one is the leader. */
const groupOf = (code: string) =>
  funding.projects
    .filter(({ ostype, pkgroup }) => ostype === BATTLE && code && pkgroup === code)
    .sort((one, other) => one.pkplace! - other.pkplace!)

const isOnline = ({ status }: StoredProject) => status === ONLINE

const byDonation = (projects: StoredProject[]) =>
  projects
    .map((project) => ({ project, donation: donationOf(project) }))
    .sort((one, other) => other.donation - one.donation)

/** Notifies the station of a project after the leader of its battle has changed something. */
function notifyMember(leader: StoredProject, project: StoredProject, title: string, msg: string) {
  if (project.sid !== leader.sid) notifyLaunchers(project, title, `「${project.title}」${msg}`)
}

/** Sets the term of a project to the one that the leader of its battle has chosen. */
function setTerm(leader: StoredProject, project: StoredProject, { start, expire }: Term) {
  const isSame = isSameMinute(project.start, start) && isSameMinute(project.expire, expire)
  Object.assign(project, { start, expire })
  if (isSame) return
  const about = `的组队PK时间改为 ${minuteText(start)} 至 ${minuteText(expire)}`
  notifyMember(leader, project, '组队PK时间已修改', about)
}

/* Launching. */

/** Returns a project's place in the group of the submitted code, and the group's term. */
function membership({ me, body }: Call, before?: StoredProject): Partial<StoredProject> {
  if (before?.status === ONLINE) {
    // A project that has left the battle continues alone.
    return before.pkgroup ? { start: before.start, expire: before.expire } : {}
  }
  const code = text(body.pkgroup)
  if (!/^[a-zA-Z0-9]{6,15}$/.test(code)) refuse('组队PK号不符合要求')
  const stays = before?.pkgroup === code
  const group = groupOf(code)
  const [leader] = group
  // Two stations may both have been told that the code is free.
  if (leader && !stays && number((body.pkargs as Body | undefined)?.isowner)) {
    refuse('该组队号已存在,无法创建,请重新输入')
  }
  const place = { pkgroup: code, pkplace: stays ? before.pkplace : nextId('battlePlace') }
  if (!leader) return place
  if (leader === before) {
    const fighting = group.find(isOnline)
    // After the end, the money may already have been withdrawn.
    if (fighting && hasEnded(fighting)) refuse('该组队PK已经结束，请更换组队PK号')
    // If other members are already online, the battle has begun and keeps its start.
    const sent = { start: timeOf(body.start), expire: timeOf(body.expire) }
    const term = termOf(sent, fighting)
    for (const project of group) setTerm(leader, project, term)
    return { ...place, ...term }
  }
  if (stationById(leader.sid).starid !== requireStation(me.id).starid) {
    refuse('只能加入同一明星的组队PK')
  }
  if (hasEnded(leader)) refuse('该组队PK已经结束')
  // A new member gets the leader's term. Later, its form must contain the same term.
  const isSame = (['start', 'expire'] as const).every((name) =>
    isSameMinute(timeOf(body[name]), leader[name]),
  )
  if (stays && !isSame) refuse('组队PK的时间由发起者设定，请重新打开后修改')
  return { ...place, start: leader.start, expire: leader.expire }
}

onLaunch(BATTLE, (call, before) => ({ ...saleFields(call, before), ...membership(call, before) }))

/* Requests of the stations in a group. */

/** Returns the group of the user's own project, and whether that project leads it. */
function ownGroup({ me, body }: Call, right?: string) {
  const project = ownProject(me, body.id, right)
  const group = groupOf(project.pkgroup ?? '')
  const leader = group[0] ?? refuse('该活动不在组队中')
  return { project, group, leader, leads: leader === project }
}

const siteOf = ({ sid }: StoredProject) => {
  const { avatar, name } = stationById(sid)
  return { avatar, nickname: name }
}

const leave = (project: StoredProject) => void (project.pkgroup = '')

area({
  '/idols/pkgroup/pkgcheck': ({ me, body }) => {
    requireStation(me.id, 'F004')
    const [leader] = groupOf(text(body.pkgroup))
    if (!leader) return { detail: null }
    const { title, desc, ads, attachs, start, expire } = leader
    return { detail: { title, desc, ads, attachs, start, expire } }
  },

  '/idols/pkgroup/activity': (call) => {
    const { group, leader, leads } = ownGroup(call)
    const { id, start, expire } = leader
    const list: GroupProject[] = group.filter(isOnline).map((project) => ({
      id: project.id,
      title: project.title,
      ads: project.ads,
      site: siteOf(project),
    }))
    const activity: GroupActivity<string> = {
      id,
      start,
      expire,
      pkargs: JSON.stringify({ isowner: leads }),
    }
    return { list, activity }
  },

  '/idols/pkgroup/setexpire': (call) => {
    const { group, leader, leads } = ownGroup(call, 'F004')
    if (!leads) refuse('仅组队PK发起者可修改结束时间')
    if (hasEnded(leader)) refuse('该活动已经结束，不再允许修改任何内容')
    const sent = { start: leader.start, expire: timeOf(call.body.expire) }
    const term = termOf(sent, leader)
    for (const project of group) {
      edit('project', project.id, call, () => setTerm(leader, project, term))
    }
  },

  '/idols/pkgroup/quitgroup': (call) => {
    const { project, leads } = ownGroup(call, 'F004')
    if (leads) refuse('组队PK发起者无法退出')
    leave(project)
  },

  '/idols/pkgroup/quitforce': (call) => {
    const { group, leader, leads } = ownGroup(call, 'F004')
    if (!leads) refuse('仅组队PK发起者可删除成员')
    const ids = [call.body.ids].flat().map(number)
    for (const project of group) {
      if (project === leader || !ids.includes(project.id)) continue
      leave(project)
      notifyMember(leader, project, '已被移出组队PK', '已被发起者移出组队PK，活动将单独继续')
    }
  },
})

/* Public requests. */

/** Returns the times of the points in the curves: hourly, or daily if the battle is longer than two days. */
function pointsOf(start: number, end: number): number[] {
  const step = end - start > 2 * DAY ? DAY : HOUR
  const points: number[] = []
  for (let time = start; time < end; time += step) points.push(time)
  return [...points, end]
}

function curvesOf(projects: StoredProject[]): Curves {
  const start = Math.min(...projects.map((project) => project.start))
  const end = Math.min(Math.max(...projects.map(({ expire }) => expire)), seconds())
  const points = pointsOf(start, Math.max(end, start))
  const raised = (project: StoredProject, until: number) =>
    addMoney(
      ...joinsOf(project)
        .filter(({ stime }) => stime <= until)
        .map(({ money }) => money),
    )
  return {
    categories: points.map((time) => dateStr(time, 'm-d h:i')),
    series: Object.fromEntries(
      projects.map((project) => [
        project.id,
        {
          nickname: stationById(project.sid).name,
          data: points.map((time) => raised(project, time)),
        },
      ]),
    ),
  }
}

const timeLeft = ({ start, expire }: StoredProject) => {
  if (expire <= seconds()) return '已结束'
  if (start > seconds()) return '未开始'
  const left = expire - seconds()
  return left > DAY ? `剩余${Math.ceil(left / DAY)}天` : `剩余${Math.ceil(left / HOUR)}小时`
}

function toBattle(projects: StoredProject[]): Battle {
  const [first] = projects as [StoredProject]
  return {
    title: first.title,
    ads: first.ads,
    dstr: dateStr(first.start),
    tstr: timeLeft(first),
    items: byDonation(projects).map(({ project, donation }) => {
      const { avatar, nickname } = siteOf(project)
      return { id: project.id, avatar, site: nickname, amount: donation }
    }),
  }
}

area({
  '/idols/pkgroup/pkstats': ({ body }) => {
    const list: Standing[] = byDonation(groupOf(text(body.pkgroup)).filter(isOnline)).map(
      ({ project, donation }) => ({ id: project.id, donation, site: siteOf(project) }),
    )
    return { list }
  },

  '/idols/pkgroup/pkdetail': ({ body }) => {
    const ids = [body.actids].flat().map(number)
    const projects = funding.projects.filter(
      (project) => ids.includes(project.id) && isOnline(project) && project.pkgroup,
    )
    return { datas: projects.length ? curvesOf(projects) : refuse('活动不存在') }
  },

  '/idols/pkstats/dolist': ({ body }) => {
    const codes = new Set(funding.projects.map(({ pkgroup }) => pkgroup ?? ''))
    const battles = [...codes]
      .map((code) => groupOf(code).filter(isOnline))
      .filter(({ length }) => length)
      // Running battles come first, then the newest.
      .sort(
        ([one], [other]) =>
          Number(hasEnded(one!)) - Number(hasEnded(other!)) || other!.start - one!.start,
      )
    return { list: page(battles, body).map(toBattle) }
  },
})
