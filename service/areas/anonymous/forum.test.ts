import { beforeEach, expect, test } from 'vitest'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import './forum'
import { isNameTaken, personasOf } from './personas'

beforeEach(resetRecords)

const [FAN, FRIEND] = db.users as [(typeof db.users)[0], (typeof db.users)[0]]
const call = <Reply = object>(me: (typeof db.users)[0], path: string, body: object) =>
  handlers[`/starv2${path}`]!({ body, me, user: me } as Call) as Reply
const speaker = (of: typeof FAN, index: number) => ({ ...personasOf(of)[index], userid: of.id })

test('others see a number that differs for each persona, and answers still find their person', async () => {
  const write = (index: number) =>
    call<Promise<void>>(FAN, '/anonymous/dopost', {
      ...{ title: '今晚见', text: '老地方', isanonymous: 1, user: speaker(FAN, index) },
    })
  await write(0)
  await write(1)
  const rows = (who: typeof FAN) =>
    call<{ list: { id: number; userid: number; user: string }[] }>(who, '/anonymous/dolist', {})
      .list
  const [second, first] = rows(FRIEND) as [ReturnType<typeof rows>[0], ReturnType<typeof rows>[0]]
  expect(first.userid).toBeLessThan(0)
  expect(second.userid).not.toBe(first.userid)
  expect(JSON.stringify(first)).not.toContain(String(FAN.id))
  expect(rows(FAN)[0]!.userid).toBe(FAN.id)

  const touser = JSON.parse(first.user) as object
  // Meanwhile they have taken another name.
  call(FAN, '/anonymous/setuser', { ...personasOf(FAN)[0], nick: '今晚的月亮' })
  const said = { refid: first.id, isanonymous: 0, text: '好', user: { nick: FRIEND.nickname } }
  call(FRIEND, '/reply/docomment', { ...said, touser })
  const { list } = call<{ list: { touser: string }[] }>(FAN, '/reply/dolist', { refid: first.id })
  expect(JSON.parse(list[0]!.touser)).toMatchObject({
    userid: FAN.id,
    nick: '今晚的月亮',
  })
})

test('nobody speaks under a name that is not theirs', async () => {
  const post = { title: '今晚见', text: '老地方', isanonymous: 1, user: speaker(FRIEND, 0) }
  await expect(call<Promise<void>>(FAN, '/anonymous/dopost', post)).rejects.toThrow(
    '请选择发言身份',
  )
  const setName = (nick: string) => call(FAN, '/anonymous/setuser', { ...personasOf(FAN)[0], nick })
  expect(() => setName(FRIEND.nickname)).toThrow('已被使用')
  expect(() => setName(personasOf(FRIEND)[0]!.nick)).toThrow('已被使用')
  // Nor does anybody take the name of a persona as their own, also with a blank in it that nobody sees.
  const { nick } = personasOf(FRIEND)[0]!
  expect([nick, nick.replace('的', '\u200b的')].every((name) => isNameTaken(name, FAN))).toBe(true)
  expect(isNameTaken(FAN.nickname, db.users[0])).toBe(false)
  const names = db.users.flatMap(personasOf).map(({ nick }) => nick)
  expect(new Set(names).size).toBe(names.length)
})

test('a persona whose name somebody bears already gets a number that is not that of its owner', () => {
  const nickOf = () => personasOf(db.users.at(-1)!)[0]!.nick
  const nick = nickOf()
  resetRecords()
  db.users[0]!.nickname = nick
  expect(nickOf()).toMatch(new RegExp(`^${nick}\\d{1,3}$`))
})
