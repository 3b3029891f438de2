import type { DailyTask } from '@/areas/daily/dailySrv'
import { dateStr } from '@/libs/core/dates'
import { area, number, refuse } from '../../core/area'
import { seconds } from '../../core/clock'
import { records } from '../../core/db'
import { creditCoins } from '../user/wallet'

/** Credited together with the check-in, so there is nothing to claim. */
export const CHECK_IN_COINS = 5

/** Tasks that fans do for coins. Each counts up to `nsize` times a day and earns `coins` each time. */
const TASKS = {
  visit: { taskid: 4, name: '打开每日任务', nsize: 1, coins: 1, link: '' },
  checkIn: { taskid: 5, name: '每日签到', nsize: 1, coins: CHECK_IN_COINS, link: '' },
  video: { taskid: 6, name: '观看视频', nsize: 3, coins: 2, link: '' },
  // The app opens the anonymous forum for a task without a link.
  post: { taskid: 1, name: '在zu圈发帖', nsize: 1, coins: 1, link: '' },
  picture: { taskid: 2, name: '发布一张美图', nsize: 1, coins: 1, link: '/pages/star/upimage' },
  like: { taskid: 3, name: '为喜欢的美图点赞', nsize: 1, coins: 1, link: '/pages/star/index' },
  ruling: { taskid: 7, name: '在巡查组审核', nsize: 1, coins: 1, link: '/pages/star/audit/index' },
}
export type DailyTaskKind = keyof typeof TASKS
const kinds = Object.keys(TASKS) as DailyTaskKind[]

interface Tally {
  userid: number
  day: string
  kind: DailyTaskKind
  /** How often the user did the task, and how many of these were paid. */
  done: number
  claimed: number
}

const daily = records(() => ({ tallies: [] as Tally[] }))

/** Returns today's tally. A new one is not stored yet. */
function tallyOf(userid: number, kind: DailyTaskKind): Tally {
  const day = dateStr(seconds())
  const known = daily.tallies.find(
    (tally) => tally.userid === userid && tally.day === day && tally.kind === kind,
  )
  return known ?? { userid, day, kind, done: 0, claimed: 0 }
}

/**
 * Records that a user did something that may be a daily task. The area where it happens calls this every time, for
 * example `countDailyTask(me.id, 'post')`. Daily limits and coins are handled here.
 */
export function countDailyTask(userid: number, kind: DailyTaskKind) {
  const tally = tallyOf(userid, kind)
  if (tally.done >= TASKS[kind].nsize) return
  if (!tally.done) daily.tallies.push(tally)
  tally.done++
  if (kind === 'checkIn') tally.claimed++
}

/** Today's tasks with the user's progress. */
export const dailyTasksOf = (userid: number): DailyTask[] =>
  kinds.map((kind) => {
    const { done, claimed } = tallyOf(userid, kind)
    return { ...TASKS[kind], csize: done, wsize: done - claimed }
  })

/** Pays the coins that a user has earned with a task and not claimed yet. */
export function claimDailyTask(userid: number, taskid: number): number {
  const kind = kinds.find((key) => TASKS[key].taskid === taskid) ?? refuse('该任务不存在')
  const tally = tallyOf(userid, kind)
  const coins = (tally.done - tally.claimed) * TASKS[kind].coins
  if (!coins) refuse('暂无可领取的奖励')
  tally.claimed = tally.done
  creditCoins(userid, coins, `每日任务「${TASKS[kind].name}」`)
  return coins
}

area({
  '/starv2/daily/awards': ({ me, body }) => ({ coins: claimDailyTask(me.id, number(body.taskid)) }),
  '/starv2/daily/adtask': ({ me }) => countDailyTask(me.id, 'video'),
  '/starv2/daily/hptask': ({ me }) => countDailyTask(me.id, 'visit'),
})
