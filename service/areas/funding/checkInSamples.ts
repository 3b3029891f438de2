import { CHECK_IN, IN_A_ROW, ONLINE, UNLIMITED } from '@/areas/funding/projectRecord'
import { DAY } from '@/libs/core/dates'
import { art, db } from '../../core/db'
import type { Join, StoredProject } from './projects'
import { at, cover, fanJoin, newGoods, newProject } from './samples'

/** Sample check-in projects of both kinds, which have been running for some weeks. */

/** Returns check-ins on almost every day, with a fixed time for each fan. Later fans miss more days. */
function daysOf(project: StoredProject, weeks: number, fans: number): Join[] {
  const [{ id, price }] = project.goods as [StoredProject['goods'][number]]
  const joins: Join[] = []
  for (let day = 0; day < weeks * 7; day++) {
    for (let fan = 0; fan < fans; fan++) {
      if ((day * 7 + fan * 5) % 13 < fan) continue
      const stime = project.start + day * DAY + fan * 600
      joins.push(fanJoin(project, fan, { money: price, stime, nums: { [id]: 1 } }))
    }
  }
  return joins
}

/** Turns one of the fans into the first sample user. */
function withMember(joins: Join[], fan: number): Join[] {
  const [{ id: userid, nickname, avatar }] = db.users as [(typeof db.users)[number]]
  const { nick } = joins[fan]!
  return joins.map((join) =>
    join.nick === nick ? { ...join, userid, nick: nickname, avatar } : join,
  )
}

const checkIn = (price: number, maxbuy: number, icon: string) =>
  newGoods({ name: '打卡应援', icon, price, quantity: UNLIMITED, maxbuy })

export function sampleCheckIns() {
  const total = newProject({
    ostype: CHECK_IN,
    status: ONLINE,
    title: '每天一块钱 · 把林夏送上榜首',
    ads: cover('calendar'),
    desc: '每天打卡一次，攒够的经费用于年末音乐榜单应援。',
    attachs: { thumbs: [art('trophy', '750x500')] },
    start: at(-21),
    expire: at(14),
    bmtype: 1,
    isshowsales: 1,
    goods: [checkIn(1, 0, cover('calendar'))],
  })
  const row = newProject({
    ostype: CHECK_IN,
    status: ONLINE,
    title: '连续 30 天 · 陪林夏巡演',
    ads: cover('footprints'),
    desc: '巡演走到哪里，我们就陪到哪里。坚持到最后的同学有手写明信片。',
    start: at(-14),
    expire: at(16),
    bmtype: IN_A_ROW,
    isshowsales: 1,
    goods: [checkIn(5, 1, cover('footprints'))],
  })
  return [
    { project: total, joins: withMember(daysOf(total, 3, 9), 1) },
    { project: row, joins: daysOf(row, 2, 6) },
  ]
}
