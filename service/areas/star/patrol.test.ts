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
  ['two fans with a high score', [HEAD, AYOU], '1998-06-22'],
  ['three other fans', [XIAOMAN, PLANET, BEIBEI], '1998-06-22'],
  ['too few fans', [XIAOMAN, PLANET], '1998-06-21'],
])('vote of %s on a profile change', (_, fans, expected) => {
  const { id } = birthday()
  // A change made in the meantime must survive.
  stars.list[0]!.alname = '小夏天'
  fans.forEach((who) => rule(who, id, 1))
  expect(stars.list[0]).toMatchObject({ birthday: expected, alname: '小夏天' })
})

test('the first side with enough votes wins and ends the vote', () => {
  const { id } = birthday()
  rule(HEAD, id, 2)
  rule(XIAOMAN, id, 1)
  rule(AYOU, id, 2)
  expect(stars.list[0]!.birthday).toBe('1998-06-21')
  expect(() => rule(BEIBEI, id, 1)).toThrow('该案件已裁决')
})

test("votes don't shift the following pages, and skipped cases appear again", () => {
  const first = offered(HEAD)
  first.slice(1).forEach(({ id }) => rule(HEAD, id, 1))
  rule(HEAD, first[0]!.id, 0)
  const second = offered(HEAD, { offset: 16 })
  expect(new Set([...first, ...second].map(({ id }) => id)).size).toBe(20)
  second.forEach(({ id }) => rule(HEAD, id, 2))
  expect(offered(HEAD).map(({ id }) => id)).toEqual([first[0]!.id])
})

test('only fans of the star who are not involved can vote on a case', () => {
  expect(offered(OUTSIDER)).toEqual([])
  const titles = offered(XIAOMAN, { limit: -1 })
  expect(titles.length).toBeGreaterThan(0)
  expect(titles.length).toBeLessThan(20)
})
