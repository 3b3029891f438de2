import type { StationScore } from '@/areas/funding/consoleRecord'
import { stationGrade } from '@/libs/stationGrade'
import type { LevelEntry } from '@/state/userRecord'
import { area, number, page, refuse, text } from '../../core/area'
import { daysBack, seconds } from '../../core/clock'
import { config } from '../../core/config'
import { records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { creditOf, isVerified } from '../identity/identity'
import { entriesOf } from '../ledger/ledgers'
import { certifiedStations, stationById, type StationRecord } from './stations'

/** Trust scores of the stations. The scores of the three parts and the total are sums of the stored history. */

/** Numbers of the parts. Their names and maximum scores are in the configuration. */
const [OPERATION, CREDIT, FINANCE] = [1, 2, 3] as const

interface Change extends Omit<LevelEntry, 'ttlscore'> {
  station: number
  part: number
}

const WATCHED = '监督人按时完成了提现审核'

/** Creates sample entries a few days apart, newest first. */
const sample = (
  station: number,
  changes: [part: number, score: number, title: string, lmsg?: string][],
) =>
  changes.map(([part, score, title, lmsg = ''], index): Change => ({
    station,
    part,
    score,
    title,
    lmsg,
    stime: daysBack(index * 6 + 1, station + index),
  }))

const kept = records(() => ({
  /** Newest first. */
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

const historyOf = (sid: number) => kept.history.filter(({ station }) => station === sid)

const sum = (changes: readonly Change[]) => changes.reduce((all, { score }) => all + score, 0)

/** Total score of a station, up to 1000. */
export const scoreOf = (sid: number) => sum(historyOf(sid))

const partOf = (sid: number, part: number) => historyOf(sid).filter((row) => row.part === part)

/** Grade of a part as a letter. Empty if the part has no history. */
function levelOf(sid: number, part: number): string {
  const changes = partOf(sid, part)
  const outOf1000 = (sum(changes) / config.level.smax[part]!) * 1000
  return changes.length ? stationGrade(outOf1000).badge.toUpperCase() : ''
}

/** Average credit score of the administrators. Only scores confirmed by staff count. */
function averageCredit({ members }: StationRecord): number {
  const scores = members
    .map(({ userid }) => creditOf(userid))
    .flatMap((credit) => (credit?.iszmchk === 1 ? [credit.zmscore] : []))
  return Math.round(scores.reduce((all, score) => all + score, 0) / (scores.length || 1))
}

function toScore(station: StationRecord): StationScore {
  const { id, userid, members, isnotify } = station
  const records = entriesOf(id).length
  return {
    score: scoreOf(id),
    oscore: sum(partOf(id, OPERATION)),
    uscore: sum(partOf(id, CREDIT)),
    tscore: sum(partOf(id, FINANCE)),
    olevel: levelOf(id, OPERATION),
    ulevel: levelOf(id, CREDIT),
    tlevel: levelOf(id, FINANCE),
    stime: historyOf(id)[0]?.stime ?? 0,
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

  '/idols/sitelevel/logs': ({ body }) => {
    const history = historyOf(stationById(number(body.sid)).id)
    const rows = history.map(({ title, score, lmsg, stime }, index): LevelEntry => ({
      title,
      score,
      ttlscore: sum(history.slice(index)),
      lmsg,
      stime,
    }))
    return { list: page(rows, body) }
  },
})

addDesk('scores', {
  title: '应援站真爱值',
  form: { part: '1 运营、2 信用、3 财务', score: '加减的分', title: '原因', lmsg: '备注' },
  rows: () =>
    certifiedStations().map(({ id, name }) => ({
      id,
      text: `${name} · ${scoreOf(id)}分`,
      actions: ['记分'],
    })),
  actions: {
    记分: ({ id, title, lmsg, ...sent }) => {
      const { id: station } = stationById(number(id))
      const [part, score] = [number(sent.part) || OPERATION, number(sent.score) || 1]
      const most = config.level.smax[part] ?? 0
      const after = sum(partOf(station, part)) + score
      if (!Number.isInteger(score) || after < 0 || after > most) refuse(`应在0-${most}分之间`)
      const words = { title: title || '微博持续更新', lmsg: text(lmsg) }
      kept.history.unshift({ station, part, score, ...words, stime: seconds() })
    },
  },
})
