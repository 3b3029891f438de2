/*
 * Tests the forum and the naming rules behind it by calling the registered handlers directly,
 * without a server. Importing `./forum` registers the routes, and `call` runs one of them as a
 * chosen user. Each test starts from fresh sample records, so posts, renamed personas and masks
 * don't carry over. The tests look at the same data through two users, because the replies depend
 * on who is viewing.
 */
import { beforeEach, expect, test } from 'vitest'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import './forum'
import { isNameTaken, nameObstacle, personasOf } from './personas'

beforeEach(resetRecords)

const [FAN, FRIEND] = db.users as [(typeof db.users)[0], (typeof db.users)[0]]
/**
 * `me` and `user` are the same person here, as for a signed-in user. Refusals of ordinary handlers
 * are thrown at once, while those of the async `dopost` arrive as a rejected promise.
 */
const call = <Reply = object>(me: (typeof db.users)[0], path: string, body: object) =>
  handlers[`/starv2${path}`]!({ body, me, user: me } as Call) as Reply
const speaker = (of: typeof FAN, index: number) => ({ ...personasOf(of)[index], userid: of.id })

test('other users see a different number for each persona, and replies still reach the author', async () => {
  const write = (index: number) =>
    call<Promise<void>>(FAN, '/anonymous/dopost', {
      title: '今晚见',
      text: '老地方',
      isanonymous: 1,
      user: speaker(FAN, index),
    })
  await write(0)
  await write(1)
  const rows = (who: typeof FAN) =>
    call<{ list: { id: number; userid: number; user: string }[] }>(who, '/anonymous/dolist', {})
      .list
  // The list starts with the newest post, so the one written last comes first.
  const [second, first] = rows(FRIEND) as [ReturnType<typeof rows>[0], ReturnType<typeof rows>[0]]
  // Masks are negative, which keeps them apart from user ids. The author still sees the real id,
  // as checked below.
  expect(first.userid).toBeLessThan(0)
  expect(second.userid).not.toBe(first.userid)
  expect(JSON.stringify(first)).not.toContain(String(FAN.id))
  expect(rows(FAN)[0]!.userid).toBe(FAN.id)

  // Holds the mask and the old name. After the rename no speaker has that name, so the reply has
  // to find its recipient by the mask alone.
  const touser = JSON.parse(first.user) as object
  // The author renames the persona before the reply is sent.
  call(FAN, '/anonymous/setuser', { ...personasOf(FAN)[0], nick: '今晚的月亮' })
  const said = { refid: first.id, isanonymous: 0, text: '好', user: { nick: FRIEND.nickname } }
  call(FRIEND, '/reply/docomment', { ...said, touser })
  const { list } = call<{ list: { touser: string }[] }>(FAN, '/reply/dolist', { refid: first.id })
  expect(JSON.parse(list[0]!.touser)).toMatchObject({
    userid: FAN.id,
    nick: '今晚的月亮',
  })
})

test('users can’t write under the name of somebody else', async () => {
  const post = { title: '今晚见', text: '老地方', isanonymous: 1, user: speaker(FRIEND, 0) }
  await expect(call<Promise<void>>(FAN, '/anonymous/dopost', post)).rejects.toThrow(
    '请选择发言身份',
  )
  const setName = (nick: string) => call(FAN, '/anonymous/setuser', { ...personasOf(FAN)[0], nick })
  expect(() => setName(FRIEND.nickname)).toThrow('已被使用')
  expect(() => setName(personasOf(FRIEND)[0]!.nick)).toThrow('已被使用')
  // The name of a persona can't be used as a nickname either, not even with an invisible character in it.
  const { nick } = personasOf(FRIEND)[0]!
  // The zero-width space is dropped when names are compared, so both spellings count as the same
  // name.
  expect([nick, nick.replace('的', '\u200b的')].every((name) => isNameTaken(name, FAN))).toBe(true)
  expect(isNameTaken(FAN.nickname, db.users[0])).toBe(false)
  const names = db.users.flatMap(personasOf).map(({ nick }) => nick)
  expect(new Set(names).size).toBe(names.length)
})

test('a reply to a persona does not reveal whether a guess about its user is right', async () => {
  const post = { title: '今晚见', text: '老地方', isanonymous: 1, user: speaker(FAN, 0) }
  await call<Promise<void>>(FAN, '/anonymous/dopost', post)
  const { list: posts } = call<{ list: { id: number }[] }>(FRIEND, '/anonymous/dolist', {})
  const refid = posts[0]!.id
  const { nick } = personasOf(FAN)[0]!
  // The guesses include the right one, FAN. A real id matches no mask, so it finds no recipient.
  // The second guess is FRIEND, who has replied by then and is found, but a reply to oneself
  // stores no recipient either. All three look alike.
  for (const { id: userid } of db.users.slice(0, 3)) {
    const said = { refid, isanonymous: 0, text: '好', user: { nick: FRIEND.nickname } }
    call(FRIEND, '/reply/docomment', { ...said, touser: { userid, nick } })
  }
  const { list } = call<{ list: { touser: string }[] }>(FRIEND, '/reply/dolist', { refid })
  expect(list.map(({ touser }) => touser)).toEqual(['', '', ''])
})

test('users can only delete their own posts', () => {
  const { list } = call<{ list: { id: number; userid: number }[] }>(FAN, '/anonymous/dolist', {})
  const { id } = list.find(({ userid }) => userid === FAN.id)!
  expect(() => call(FRIEND, '/anonymous/dodelete', { id })).toThrow('只能删除自己的帖子')
  // The post is still there after the refused deletion.
  expect(call(FRIEND, '/anonymous/detail', { id })).toMatchObject({ datas: { id } })
})

test('a new user’s personas reveal neither each other nor the order of registration', () => {
  const namesOf = (id: number) => personasOf({ id }).map(({ nick }) => nick)
  const newcomers = Array.from({ length: 60 }, (_, index) => 20086201 + index)
  const first = newcomers.map(namesOf)
  // 60 users with 5 personas need 300 names, but places and things only give 20 × 6 = 120
  // combinations. So this also covers names with a number added.
  expect(new Set(first.flat()).size).toBe(60 * 5)
  resetRecords()
  expect(newcomers.map(namesOf)).not.toEqual(first)
})

// The second value is an index into `db.users`. User 0 is called 小满 and may keep that name, while
// user 1 can't take it, even with invisible characters added. U+3164 alone looks blank and
// therefore counts as empty.
test.each([
  ['小满', 1, '已被使用'],
  ['小\ufe0f满', 1, '已被使用'],
  ['小\u034f满', 1, '已被使用'],
  ['\u202e小满', 1, '已被使用'],
  ['小满\u2800', 1, '已被使用'],
  ['小满', 0, undefined],
  ['小小满', 1, undefined],
  ['\u3164', 1, '请输入昵称'],
  ['林夏', 1, '不能使用明星'],
  ['Zelvo客 服01', 1, '不能使用明星'],
])('the name %j for user %i', (name, who, obstacle) => {
  // `undefined` passes through `&&` and then requires that there is no obstacle.
  expect(nameObstacle(name, db.users[who])).toEqual(obstacle && expect.stringContaining(obstacle))
})

test('a name is stored without characters that would make it look like another one', () => {
  const [persona] = personasOf(FAN)
  const rename = (nick: string) => call(FAN, '/anonymous/setuser', { id: persona!.id, nick })
  // The mark reverses the text, so that it looks like 小满.
  rename('\u202e满小')
  // `setuser` changes the persona object in place, so this reference shows the stored name.
  expect(persona!.nick).toBe('满小')
  // Without the control character this is the nickname of FAN. A persona can't take even its own
  // user's nickname, since that would show who is behind it.
  expect(() => rename('小\u0001满')).toThrow('已被使用')
})

test('only its head can use the name of a certified station', () => {
  const [fan, , head] = db.users as [typeof FAN, typeof FAN, typeof FAN]
  // The head uses another nickname, so that no user has the name of the station.
  head.nickname = '站长阿晚'
  expect(nameObstacle('林夏应援站', fan)).toContain('粉丝站')
  expect(nameObstacle('林夏应援站', head)).toBeUndefined()
  // A persona of the head is refused as well. The exception only holds for the user's own
  // nickname.
  expect(nameObstacle('林夏应援站', personasOf(head)[0])).toContain('粉丝站')
})
