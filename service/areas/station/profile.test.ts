/*
 * Checks the rules for station names, both when a certified station renames itself and when a user
 * applies for certification. Requests go straight to the handlers and staff approval goes through
 * the operator. Records are reset before each test, so a rename doesn't affect the next one.
 */
import { beforeEach, expect, test } from 'vitest'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords, type UserRecord } from '../../core/db'
import { operator } from '../../core/operator'
import './profile'
import { stationOfUser } from './stations'

beforeEach(resetRecords)

const call = (me: UserRecord, path: string, body: object) =>
  handlers[`/user/site/${path}`]!({ body, me, user: me, token: `${me.id}` } as Call)

const RESERVED = '不能使用明星、其他粉丝站或客服的名称'
test.each([
  ['of another certified station', '林夏的 小行星', RESERVED],
  ['of a star', '周屿', RESERVED],
  ['of customer service', '官方客服', RESERVED],
  ['of its own with a space', '林夏 应援站', undefined],
])('whether a station can take a name %s', (_, name, refusal) => {
  const [fan, , head] = db.users as [UserRecord, UserRecord, UserRecord]
  const rename = () => call(head, 'editinfo', { name })
  if (!refusal) {
    void rename()
    return expect(stationOfUser(head.id)).toMatchObject({ name })
  }
  expect(rename).toThrow(refusal)
  // The picture has to exist, so that a missing file can't be the reason for the refusal.
  db.files.set('/p.png', { type: 'image/png', bytes: new Uint8Array(1) })
  const papers = { weibo: 'https://x.example', pftype: 0, starid: 1, thumb: '/p.png' }
  expect(() => call(fan, 'certify', { ...papers, name })).toThrow(refusal)
})

test('of two applicants with the same name, only one can be certified', async () => {
  db.files.set('/p.png', { type: 'image/png', bytes: new Uint8Array(1) })
  const body = { name: '星光站', weibo: 'https://x.example', pftype: 0, starid: 1, thumb: '/p.png' }
  const applicants = [db.users[0]!, db.users[1]!]
  // Both applications are accepted, because neither name belongs to a certified station yet.
  for (const user of applicants) void call(user, 'certify', body)
  for (const user of applicants) {
    const { id } = stationOfUser(user.id)!
    const path = `/stations/${encodeURIComponent('通过')}`
    await operator.request(path, { method: 'POST', body: JSON.stringify({ id }) })
  }
  // The first approval reserves the name, so the second has no effect and that station stays at 0.
  expect(applicants.map(({ id }) => stationOfUser(id)!.status)).toEqual([1, 0])
})
