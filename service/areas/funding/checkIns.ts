import type { CheckInDay, CheckInRow, DailyFigures, OwnCheckIns } from '@/areas/funding/signSrv'
import { CHECK_IN, IN_A_ROW, ONLINE, UNLIMITED } from '@/areas/funding/projectRecord'
import { dateStr, DAY, HOUR } from '@/libs/core/dates'
import { addMoney } from '@/libs/core/money'
import { area, number, page, refuse, rowsOf, text } from '../../core/area'
import { seconds } from '../../core/clock'
import { goodsRow, onLaunch } from './launching'
import {
  joinsOf,
  profileOf,
  projectFor,
  supporterKey,
  type Join,
  type StoredProject,
} from './projects'
import { onSupport, openProject, supportLine, supportOrder } from './support'

/** Check-ins: each payment marks a day for its user. All counts are derived from these days. */

const SHANGHAI = 8 * HOUR

/** Days are counted since 1970 in Shanghai time. Day 0 was a Thursday. */
const dayOf = (time: number) => Math.floor((time + SHANGHAI) / DAY)
const dayText = (day: number, format: string) => dateStr(day * DAY - SHANGHAI, format)
const mondayOf = (day: number) => day - ((day + 3) % 7)

const itemOf = ({ goods }: StoredProject) => goods[0]!

/** Returns today, or the project's last day if it has ended. */
const lastDay = ({ expire }: StoredProject) => dayOf(Math.min(seconds(), expire))

/* Launching. */

onLaunch(CHECK_IN, ({ body }, before) => {
  const [sent = {}] = rowsOf(body.goods)
  const item = goodsRow({ ...sent, store: UNLIMITED }, before?.goods[0])
  const { price } = before?.status === ONLINE ? itemOf(before) : item
  return {
    bmtype: number(body.bmtype) === IN_A_ROW ? IN_A_ROW : 1,
    goods: [{ ...item, price, icon: text(body.ads), maxbuy: item.maxbuy ? 1 : 0 }],
  }
})

/* Counting. */

interface CheckIns {
  /** The latest payment. */
  last: Join
  days: Set<number>
  amount: number
}

function checkInsOf(project: StoredProject): CheckIns[] {
  const rows = new Map<string, CheckIns>()
  for (const last of joinsOf(project)) {
    const key = supporterKey(last)
    const { days, amount } = rows.get(key) ?? { days: new Set<number>(), amount: 0 }
    rows.set(key, { last, days: days.add(dayOf(last.stime)), amount: addMoney(amount, last.money) })
  }
  return [...rows.values()]
}

/** Returns the number of consecutive days up to the last one. That day may still lack its check-in. */
function runOf(days: ReadonlySet<number>, last: number): number {
  const end = days.has(last) ? last : last - 1
  let day = end
  while (days.has(day)) day--
  return end - day
}

const countsOf = (project: StoredProject, days: ReadonlySet<number>) => ({
  tstats: days.size,
  lstats: runOf(days, lastDay(project)),
})

/** Returns the count that determines the ranking: consecutive days or all days. */
const figureOf = ({ bmtype }: StoredProject, counts: { tstats: number; lstats: number }) =>
  bmtype === IN_A_ROW ? counts.lstats : counts.tstats

/** Sorts supporters by their days. On a tie, the earlier supporter comes first. */
function listOf(project: StoredProject): CheckInRow[] {
  const rows = checkInsOf(project).map(({ last, days }) => {
    const { userid, avatar, nick } = profileOf(last)
    return { userid, user: { avatar, nick }, stime: last.stime, ...countsOf(project, days) }
  })
  return rows.sort((one, other) => figureOf(project, other) - figureOf(project, one))
}

/** Returns the whole weeks of this month, beginning on Monday. Days outside the month or the project are disabled. */
function calendar(project: StoredProject, days: ReadonlySet<number>): CheckInDay[] {
  const today = dayOf(seconds())
  const month = dayText(today, 'Ym')
  const first = mondayOf(today - Number(dayText(today, 'd')) + 1)
  const list: CheckInDay[] = []
  for (let day = first; day < first + 7 || dayText(mondayOf(day), 'Ym') === month; day++) {
    const counts = day >= dayOf(project.start) && day <= dayOf(project.expire)
    list.push({
      symd: dayText(day, 'Ymd'),
      stats: days.has(day) ? 1 : 0,
      issign: counts && dayText(day, 'Ym') === month ? 0 : -1,
    })
  }
  return list
}

/** Returns the percentage of other supporters with fewer days. */
function shareBehind(project: StoredProject, own: number): string {
  const figures = listOf(project).map((row) => figureOf(project, row))
  const others = figures.length - 1
  if (!own || others < 0) return '0%'
  const behind = figures.filter((figure) => figure < own).length
  return others ? `${Math.round((behind / others) * 100)}%` : '100%'
}

function ownCheckIns(project: StoredProject, userid: number): OwnCheckIns {
  const own = checkInsOf(project).find(({ last }) => last.userid === userid)
  const days = own?.days ?? new Set<number>()
  const counts = countsOf(project, days)
  return {
    ...counts,
    ratio: shareBehind(project, figureOf(project, counts)),
    amount: own?.amount ?? 0,
    sign: { title: dayText(dayOf(seconds()), 'Y年m月'), list: calendar(project, days) },
  }
}

function dailyFigures(project: StoredProject): DailyFigures {
  const first = dayOf(project.start)
  const joins = joinsOf(project)
  const days = Array.from({ length: Math.max(lastDay(project) - first + 1, 0) }, (_, index) =>
    joins.filter(({ stime }) => dayOf(stime) === first + index),
  )
  return {
    categories: days.map((_, index) => dayText(first + index, 'm-d')),
    series: {
      paystats: days.map((rows) => addMoney(...rows.map(({ money }) => money))),
      signstats: days.map((rows) => new Set(rows.map(supporterKey)).size),
    },
  }
}

onSupport(CHECK_IN, {
  check(project, userid, lines) {
    if (!itemOf(project).maxbuy) return
    if (lines.some(({ nums }) => nums > 1)) refuse('每天仅能打卡一次')
    const own = checkInsOf(project).find(({ last }) => last.userid === userid)
    if (own?.days.has(dayOf(seconds()))) refuse('本日已签到')
  },
})

area({
  '/idols/daysign/dolist': (call) => ({ list: page(listOf(projectFor(call)), call.body) }),

  '/idols/daysign/mine': (call) => ({ stats: ownCheckIns(projectFor(call), call.me.id) }),

  '/idols/daysign/stats': (call) => ({ stats: dailyFigures(projectFor(call)) }),

  '/idols/daysign/build': (call) => {
    const project = openProject(call, CHECK_IN)
    const nums = number(call.body.nums)
    if (!Number.isSafeInteger(nums) || nums < 1) refuse('打卡数量不正确')
    return supportOrder(call, project, [supportLine(itemOf(project), nums)], false)
  },
})
