import { beforeEach, expect, test } from 'vitest'
import type { ReviewCase } from '@/areas/star/reviewCase'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import './patrol'
import './profiles'
import { stars } from './stars'

beforeEach(resetRecords)

const [XIAOMAN, OUTSIDER, HEAD, PLANET, AYOU, BEIBEI] = db.users.map(({ id }) => id) as [
  ...[number, number, number, number, number, number],
]
const call = <Reply>(who: number, path: string, body: object = {}) => {
  const me = db.users.find(({ id }) => id === who)!
  return handlers[`/starv2/task/${path}`]!({ body, me, user: me } as Call) as Reply
}
const offered = (who: number, body: object = {}) =>
  call<{ list: ReviewCase[] }>(who, 'optasks', { limit: 16, ...body }).list
const rule = (who: number, taskid: number, status: number) =>
  call(who, 'dotasks', { taskid, status })

const birthday = () => offered(HEAD, { limit: -1 }).find(({ title }) => title === '生日差了一天')!

test.each([
  ['two whose score is high', [HEAD, AYOU], '1998-06-22'],
  ['three others', [XIAOMAN, PLANET, BEIBEI], '1998-06-22'],
  ['too few', [XIAOMAN, PLANET], '1998-06-21'],
])('%s change a profile', (_, fans, expected) => {
  const { id } = birthday()
  // What another case has changed meanwhile stays.
  stars.list[0]!.alname = '小夏天'
  fans.forEach((who) => rule(who, id, 1))
  expect(stars.list[0]).toMatchObject({ birthday: expected, alname: '小夏天' })
})

test('the side that has enough first decides, and nobody rules on it any more', () => {
  const { id } = birthday()
  rule(HEAD, id, 2)
  rule(XIAOMAN, id, 1)
  rule(AYOU, id, 2)
  expect(stars.list[0]!.birthday).toBe('1998-06-21')
  expect(() => rule(BEIBEI, id, 1)).toThrow('该案件已裁决')
})

test('further pages go on in the list of the visit, whatever was ruled on; what was skipped comes again', () => {
  const first = offered(HEAD)
  first.slice(1).forEach(({ id }) => rule(HEAD, id, 1))
  rule(HEAD, first[0]!.id, 0)
  const second = offered(HEAD, { offset: 16 })
  expect(new Set([...first, ...second].map(({ id }) => id)).size).toBe(20)
  second.forEach(({ id }) => rule(HEAD, id, 2))
  expect(offered(HEAD).map(({ id }) => id)).toEqual([first[0]!.id])
})

test('a case comes only to fans of the star, and to nobody whom it concerns', () => {
  expect(offered(OUTSIDER)).toEqual([])
  const titles = offered(XIAOMAN, { limit: -1 })
  expect(titles.length).toBeGreaterThan(0)
  expect(titles.length).toBeLessThan(20)
})
