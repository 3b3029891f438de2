import type { StationMoney, StationProject } from '@/areas/funding/consoleRecord'
import { ONLINE, TASK } from '@/areas/funding/projectRecord'
import { dateStr } from '@/libs/core/dates'
import { addMoney } from '@/libs/core/money'
import { area, number, page, text } from '../../core/area'
import { seconds } from '../../core/clock'
import { requireStation } from '../station/stations'
import {
  claimantsOf,
  donationOf,
  hasEnded,
  joinCountOf,
  joinsOf,
  paidCoinsOf,
  piecesOf,
  projectsOf,
  type StoredProject,
} from './projects'

/** The projects of a station for its members, and the money that all of them have raised. */

/**
 * Returns the amount that can still be withdrawn. Money for a splash day can't be withdrawn. Refunds after a withdrawal
 * never make the amount negative.
 */
export const leftOf = (project: StoredProject) =>
  project.reserve ? 0 : Math.max(addMoney(donationOf(project), -project.deposit), 0)

/** Whether money can be withdrawn. This is possible only after the end of the project. */
export const isPayable = (project: StoredProject) =>
  project.status === ONLINE && hasEnded(project) && leftOf(project) > 0

/** Filters of the project list by number. Any other number shows all projects. */
const FILTERS: Record<number, (project: StoredProject) => boolean> = {
  1: (project) => project.status === ONLINE && !hasEnded(project),
  2: (project) => project.status === ONLINE && hasEnded(project),
  3: isPayable,
}

function toRow(project: StoredProject): StationProject {
  const { id, title, ads, desc, ostype, status, start, expire, deposit, reserve } = project
  return {
    id,
    title,
    ads,
    desc,
    ostype,
    status,
    start,
    expire,
    deposit,
    reserve,
    isexpire: Number(hasEnded(project)),
    value: piecesOf(project),
    donation: donationOf(project),
    joinstat: ostype === TASK ? claimantsOf(project).size : joinCountOf(project),
    coins: paidCoinsOf(project),
  }
}

const MONTHS = 12

/** Returns the income of each month, from the first month with income on, for at most a year. */
function byMonth(projects: StoredProject[]): StationMoney['payStats'] {
  const joins = projects.flatMap(joinsOf)
  const first = dateStr(Math.min(...joins.map(({ stime }) => stime), seconds()), 'y-m')
  const today = new Date(seconds() * 1000)
  const keys = Array.from({ length: MONTHS }, (_, index) =>
    dateStr(+new Date(today.getFullYear(), today.getMonth() - MONTHS + 1 + index) / 1000, 'y-m'),
  ).filter((month) => month >= first)
  const paidIn = (month: string) => joins.filter(({ stime }) => dateStr(stime, 'y-m') === month)
  return { keys, vals: keys.map((month) => addMoney(...paidIn(month).map(({ money }) => money))) }
}

area({
  '/idols/mine/main': ({ me, body }) => {
    const { id } = requireStation(me.id, 'F001')
    const words = text(body.query).trim().toLowerCase()
    const fits = FILTERS[number(body.status)] ?? (() => true)
    const rows = projectsOf(id).filter(
      (project) => fits(project) && project.title.toLowerCase().includes(words),
    )
    rows.sort((one, other) => other.id - one.id)
    return { list: page(rows, body).map(toRow) }
  },

  '/idols/stats/sitev2': ({ me }) => {
    const projects = projectsOf(requireStation(me.id, 'F002').id)
    const datas: StationMoney = {
      totalAmount: addMoney(...projects.map(donationOf)),
      lastAmount: addMoney(...projects.map(leftOf)),
      payStats: byMonth(projects),
    }
    return { datas }
  },
})
