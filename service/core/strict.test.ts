import { beforeEach, expect, test } from 'vitest'
import { decrypt, encrypt } from '@/libs/scrambler'
import { db, openSession, resetRecords } from './db'
import { service } from './server'
import { pushed } from './strict'

beforeEach(resetRecords)

async function call<Reply>(path: string, body: object): Promise<Reply> {
  const headers = { SIGNATURE: openSession(db.users[0]!) }
  const sent = { method: 'POST', headers, body: encrypt(JSON.stringify(body)) }
  return JSON.parse(decrypt(await (await service.request(path, sent)).text())) as Reply
}

const turnStrict = () =>
  service.request(`/operator/contract/${encodeURIComponent('只用约定')}`, {
    method: 'POST',
    body: '{}',
  })

test('strict mode omits additional fields and sends numbers as text until the records are reset', async () => {
  const shows = async () => (await call<{ tags: object[] }>('/activity/stars', {})).tags
  const show = async () => (await shows())[0]
  expect(await show()).toHaveProperty('name')
  await turnStrict()
  expect(await show()).not.toHaveProperty('name')
  expect(await show()).toHaveProperty('id', expect.any(String))
  expect(await show()).toHaveProperty('stars.0.avatar')
  expect(await shows()).toContainEqual(expect.objectContaining({ stars: null }))
  resetRecords()
  expect(await show()).toHaveProperty('name')
})

test('strict mode omits additional fields of pushed chat messages', async () => {
  const message = { id: 5, fromid: 7, oreftype: 1, orefid: 3, msg: '{"text":"早"}', stime: 9 }
  expect(JSON.parse(pushed(255, message).msg)).toEqual(message)
  await turnStrict()
  const { id: _, stime: __, ...agreed } = message
  expect(JSON.parse(pushed(255, message).msg)).toEqual(agreed)
})

test('strict mode refuses a request without a field that the contract requires', async () => {
  const openFeed = (sent: object) => call<{ code: unknown }>('/idols/index', sent)
  await turnStrict()
  expect(await openFeed({ offset: 0, limit: 1 })).toMatchObject({ code: 1 })
  expect(await openFeed({ query: '', offset: 0, limit: 1 })).toMatchObject({ code: '0' })
})

test('strict mode ignores additional fields, so a repeated write creates a second record', async () => {
  const home = {
    id: 0,
    isdefault: 0,
    name: '小满',
    tel: '13800000001',
    citykey: 1,
    city: '北京',
    address: '东长安街 1 号',
  }
  const add = () => call<{ data: { id: number } }>('/user/address/submit', { ...home, _once_: 'a' })
  const ids = async () => [(await add()).data.id, (await add()).data.id]
  const [first, again] = await ids()
  expect(again).toBe(first)
  await turnStrict()
  const [one, another] = await ids()
  expect(another).not.toBe(one)
})
