import { dateStr, HOUR } from '@/libs/core/dates'
import { beforeEach } from 'vitest'
import { handlers, type Call } from './core/area'
import { resetClock } from './core/clock'
import { db, resetRecords } from './core/db'
import { operator } from './core/operator'
import './areas/funding/launching'

/** Each test of the projects starts with fresh records and the normal clock. */
beforeEach(() => {
  resetClock()
  resetRecords()
})

export const [FAN, FRIEND, HEAD, OTHER_HEAD, FINANCE, PLANNER, DESIGNER] = db.users.map(
  ({ id }) => id,
) as [number, number, number, number, number, number, number]
export const call = <Reply = object>(who: number, path: string, body: object = {}) => {
  const me = db.users.find(({ id }) => id === who)!
  return handlers[`/idols${path}`]!({
    body,
    me,
    user: me,
    token: `${who}`,
    origin: 'http://x',
  } as Call) as Reply
}
export const at = (hours: number) => dateStr(Date.now() + hours * HOUR * 1000, 'Y-m-d h:i')

export const goods = {
  name: '礼包A',
  icon: '/upfile/a.png',
  price: '12.5',
  store: '3',
  maxbuy: '2',
}
export const form = {
  ostype: 1,
  title: '路灯应援',
  ads: '/upfile/ads.png',
  desc: '一起<b>点亮</b>\n回家的路',
  start: at(-1),
  expire: at(24),
  isaddress: 1,
  postfee: '6',
  remtepostage: '15',
  issurpass: 1,
  cryptcode: 'Code1234',
  goods: [goods],
}

/** Approves or refuses a project as staff. */
export const review = (id: number, verdict: '通过' | '拒绝') =>
  operator.request(`/projects/${encodeURIComponent(verdict)}`, {
    method: 'POST',
    body: JSON.stringify({ id }),
  })

export async function launch(fields: object = {}, who = HEAD) {
  const { id } = call<{ id: number }>(who, '/apply', { ...form, ...fields })
  await review(id, '通过')
  return id
}
