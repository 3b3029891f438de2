import { showsChange } from '@/areas/star/caseSides'
import { GRANTED, OPEN, REFUSED, type ReviewCase } from '@/areas/star/reviewCase'
import type { OwnRulings, Reviewer } from '@/areas/star/taskSrv'
import { area, number, page, refuse } from '../../core/area'
import { publicProfile, onAccountDeletion, records } from '../../core/db'
import { countDailyTask } from '../daily/dailyTasks'
import { sampleCases, sampleRulings } from './sampleCases'
import { joinedBy } from './stars'
import { decide, suggestions, type Suggestion } from './suggestions'

/** Fans of a star vote on the suggestions of others. Staff can decide cases as well. */

export interface CaseRuling {
  userid: number
  taskid: number
  starid: number
  /** 1 for the suggestion, 2 against it. */
  side: 1 | 2
  weight: number
}

/** The first side with this total weight wins. */
const ENOUGH = 3
/** The vote of a fan with a higher score counts twice. */
const TRUSTED = 600

const kept = records(() => {
  suggestions.list = sampleCases()
  return {
    rulings: sampleRulings(),
    /** Case ids by fan, fixed when the first page is loaded, so that votes don't shift the following pages. */
    visits: new Map<number, number[]>(),
  }
})

const rulingsOf = (userid: number) => kept.rulings.filter((row) => row.userid === userid)

/** Number of cases of a star that a fan has voted on. */
export const rulingsFor = (userid: number, starid: number) =>
  rulingsOf(userid).filter((row) => row.starid === starid).length

/** Fans vote once per case, only for stars they have joined, and never on cases that involve themselves. */
function isFor(userid: number, item: Suggestion): boolean {
  return (
    item.status === OPEN &&
    showsChange(item) &&
    ![item.userid, ...item.concerned].includes(userid) &&
    joinedBy(userid).some(({ starid }) => starid === item.starid) &&
    !rulingsOf(userid).some(({ taskid }) => taskid === item.id)
  )
}

/** A case for the voters, without the author of the suggestion. */
const toCase = (item: Suggestion): ReviewCase => ({
  id: item.id,
  starid: item.starid,
  reftype: item.reftype,
  title: item.title,
  tab: item.tab,
  stime: item.stime,
  status: item.status,
  odatas: item.odatas,
  datas: item.datas,
})

function board(): Reviewer[] {
  const counts = new Map<number, number>()
  for (const { userid } of kept.rulings) counts.set(userid, (counts.get(userid) ?? 0) + 1)
  return [...counts]
    .sort(([, one], [, other]) => other - one)
    .map(([userid, juages]) => {
      const { nick, avatar } = publicProfile(userid)
      return { userid, user: { nick, avatar }, juages }
    })
}

onAccountDeletion(({ id }) => {
  kept.rulings = kept.rulings.filter(({ userid }) => userid !== id)
})

area({
  '/starv2/task/ranks': ({ user, body }): { list: Reviewer[]; mine?: OwnRulings } => {
    const rows = board()
    const index = rows.findIndex(({ userid }) => userid === user?.id)
    const juages = rows[index]?.juages ?? 0
    return {
      list: page(rows, body),
      mine: user && {
        user: { userid: user.id, nick: user.nickname, avatar: user.avatar },
        rank: index + 1,
        juages,
        juagesStat: juages,
      },
    }
  },

  '/starv2/task/mytasks': ({ me, body }) => ({
    list: page(
      suggestions.list.filter(({ userid }) => userid === me.id),
      body,
    ).map(toCase),
  }),

  '/starv2/task/optasks': ({ me, body }) => {
    if (!number(body.offset)) {
      const open = suggestions.list.filter((item) => isFor(me.id, item))
      kept.visits.set(
        me.id,
        open.map(({ id }) => id),
      )
    }
    const offered = page(kept.visits.get(me.id) ?? [], body)
    return {
      list: offered.flatMap((id) => suggestions.list.filter((item) => item.id === id)).map(toCase),
    }
  },

  '/starv2/task/dotasks': ({ me, body }) => {
    const side = number(body.status)
    if (side !== 1 && side !== 2) return
    const item = suggestions.list.find(({ id }) => id === number(body.taskid))
    if (!item || item.status !== OPEN) refuse('该案件已裁决')
    if (!isFor(me.id, item)) refuse('您无法参与该案件的裁决')
    const { starid, id: taskid } = item
    const score = joinedBy(me.id).find((star) => star.starid === starid)?.ltscore ?? 0
    kept.rulings.push({ userid: me.id, taskid, starid, side, weight: score > TRUSTED ? 2 : 1 })
    countDailyTask(me.id, 'ruling')
    const weight = kept.rulings
      .filter((row) => row.taskid === taskid && row.side === side)
      .reduce((sum, row) => sum + row.weight, 0)
    if (weight >= ENOUGH) decide(item, side === 1 ? GRANTED : REFUSED)
  },
})
