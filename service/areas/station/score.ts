/*
 * Keeps a history of score changes and derives totals, parts, grades and logs from it on every
 * read. Staff add a change at a desk, which first checks that the part stays within its limits.
 * Since no total is stored, a new entry shows up everywhere at once. The order of the history
 * matters, because running totals are built from it.
 */
import type { StationScore } from '@/areas/funding/consoleRecord'
import { stationGrade } from '@/libs/stationGrade'
import { area, number, page, refuse, text } from '../../core/area'
import { daysBack, seconds } from '../../core/clock'
import { config } from '../../core/config'
import { records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { sumScore, type ScoreChange } from '../../core/scores'
import { creditOf, isVerified } from '../identity/identity'
import { entriesOf } from '../ledger/ledgers'
import { certifiedStations, stationById, type StationRecord } from './stations'

/** Trust scores of the stations. Only their history is stored. */

/** Numbers of the parts. Their names and maximum scores are in the configuration. */
const [OPERATION, CREDIT, FINANCE] = [1, 2, 3] as const
type Part = ScoreChange['part']
const { smax } = config.level

interface Change extends ScoreChange {
  station: number
}

const WATCHED = '监督人按时完成了提现审核'

/** Creates sample entries a few days apart. The newest one is listed first. */
const sample = (
  station: number,
  changes: [part: Part, score: number, title: string, lmsg?: string][],
) =>
  changes
    .map(([part, score, title, lmsg], index): Change => ({
      station,
      part,
      score,
      title,
      lmsg,
      stime: daysBack(index * 6 + 1, station + index),
    }))
    .reverse()

/**
 * For station 801 the entries add up to 250, 320 and 229 for the three parts, 799 in all. Changed
 * samples should also stay within the maximum of each part, as the check at the desk applies to
 * new entries only.
 */
const kept = records(() => ({
  /** Oldest first. */
  history: [
    ...sample(801, [
      [OPERATION, 40, '微博持续更新'],
      [FINANCE, 50, '应援项目按时结算', '二号线地铁拉手 · 一周年'],
      [FINANCE, -21, '结算说明提交较晚', '比约定的日期晚了 3 天'],
      [OPERATION, 50, '微博持续更新'],
      [CREDIT, 100, '管理员芝麻信用达标'],
      [FINANCE, 100, '提现审核及时', WATCHED],
      [OPERATION, -10, '微博一周没有更新'],
      [OPERATION, 50, '微博持续更新'],
      [CREDIT, 100, '连续半年没有投诉'],
      [FINANCE, 100, '应援项目按时结算', '山区小学的冬天'],
      [OPERATION, 60, '微博持续更新'],
      [CREDIT, 120, '完成提现实名'],
      [OPERATION, 60, '粉丝站认证通过'],
    ]),
    ...sample(802, [
      [OPERATION, 90, '微博持续更新'],
      [FINANCE, 110, '应援项目按时结算'],
      [CREDIT, 160, '完成提现实名'],
      [OPERATION, 60, '粉丝站认证通过'],
    ]),
  ],
}))

/**
 * Filtering keeps the order, so the entries reach `sumScore` oldest first.
 */
const historyOf = (sid: number) => kept.history.filter(({ station }) => station === sid)

const summaryOf = (sid: number) => sumScore(historyOf(sid), smax)

/** Total score of a station, up to 1000. */
export const scoreOf = (sid: number) => summaryOf(sid).total

/** Grade of a part as a letter. Empty if the part has no history. */
function levelOf(sid: number, part: Part): string {
  // Parts have their own maximum, but grades are defined on a scale of 1000. For example, 150 out
  // of 300 becomes 500.
  const outOf1000 = (summaryOf(sid).parts[part] / smax[part]!) * 1000
  // Tells a part without history from one whose changes add up to 0, which still gets a grade.
  const isGraded = historyOf(sid).some((change) => change.part === part)
  return isGraded ? stationGrade(outOf1000).badge.toUpperCase() : ''
}

/** Average credit score of the administrators. Only scores confirmed by staff count. */
function averageCredit({ members }: StationRecord): number {
  // Members without a credit record or with an unconfirmed score are left out. They don't count as
  // 0, which would lower the average.
  const scores = members
    .map(({ userid }) => creditOf(userid))
    .flatMap((credit) => (credit?.iszmchk === 1 ? [credit.zmscore] : []))
  // With no scores the sum is divided by 1, which gives 0 instead of `NaN`. Scores of 700 and 651
  // give 675.5, rounded to 676.
  return Math.round(scores.reduce((all, score) => all + score, 0) / (scores.length || 1))
}

function toScore(station: StationRecord): StationScore {
  const { id, userid, members, isnotify } = station
  // The number of ledger entries. Inside this function the name hides the imported `records`.
  const records = entriesOf(id).length
  const { parts, total, stime } = summaryOf(id)
  return {
    score: total,
    oscore: parts[OPERATION],
    uscore: parts[CREDIT],
    tscore: parts[FINANCE],
    olevel: levelOf(id, OPERATION),
    ulevel: levelOf(id, CREDIT),
    tlevel: levelOf(id, FINANCE),
    stime,
    attchs: {
      issafe: Number(isnotify),
      safeuser: members.filter(({ isfinance }) => isfinance).length,
      avgzm: averageCredit(station),
      idcheck: isVerified(userid) ? 1 : 0,
      isrecord: records ? 1 : 0,
      records,
    },
  }
}

area({
  '/idols/sitelevel/stats': ({ body }) => ({ stats: toScore(stationById(number(body.sid))) }),

  '/idols/sitelevel/logs': ({ body }) => ({
    list: page(summaryOf(stationById(number(body.sid)).id).logs, body),
  }),
})

addDesk('scores', {
  title: '应援站真爱值',
  form: {
    id: '应援站编号',
    part: '1 运营、2 信用、3 财务',
    score: '加减的分',
    title: '原因',
    lmsg: '备注',
  },
  rows: () =>
    certifiedStations().map(({ id, name }) => ({
      id,
      text: `${id} · ${name} · ${scoreOf(id)}分`,
      actions: ['记分'],
    })),
  actions: {
    记分: ({ id, title, lmsg, ...sent }) => {
      const { id: station } = stationById(number(id))
      // An empty part means operation, and an empty score below means one point. A score of 0
      // therefore also adds 1.
      const part = (number(sent.part) || OPERATION) as Part
      const score = number(sent.score) || 1
      const most = smax[part] ?? 0
      // The limits apply to the part after the change, not to the change itself. With 229 points
      // in finance, -9 gives 220 and is accepted, while -230 would fall below 0 and is refused.
      const after = summaryOf(station).parts[part] + score
      // Also refuses an unknown part, whose score is `NaN`.
      if (!Number.isInteger(score) || !(after >= 0 && after <= most)) refuse(`应在0-${most}分之间`)
      const words = { title: title || '微博持续更新', lmsg: text(lmsg) }
      // New entries go to the end, which keeps the history oldest first.
      kept.history.push({ station, part, score, ...words, stime: seconds() })
    },
  },
})
