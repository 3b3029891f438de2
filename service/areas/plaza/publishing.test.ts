/*
 * Tests how stations publish and edit items, and how an edit affects a user who still sees the old
 * version. Importing ./handlers and ./publishing registers the requests, which the tests then call
 * directly through handlers.
 */
import { beforeEach, expect, test } from 'vitest'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import './handlers'
import { exchange, plaza } from './plaza'
import './publishing'

beforeEach(resetRecords)

const [FAN, , HEAD, OTHER_HEAD, FINANCE] = [...db.users]
/**
 * Numbers are text, as typed into a form, and an empty limit means none. starid differs from the
 * star of the station on purpose: the result must be 1.
 */
const form = {
  id: 0,
  name: '林夏应援毛巾',
  desc: '纯棉',
  icon: '/upfile/towel.png',
  thumbs: ['/upfile/1.png', '/upfile/2.png'],
  cashcoins: '100',
  lscore: '0',
  ulimit: '',
  climit: '',
  csize: '5',
  tagid: 3,
  starid: 2,
}

const apply = (fields: object = {}, me = HEAD!) =>
  (
    handlers['/square/vcard/apply']!({ me, body: { ...form, ...fields } } as never as Call) as {
      id: number
    }
  ).id
const item = (id: number) => plaza.offers.find((row) => row.id === id)!

test('a station publishes an item for its star and edits it', () => {
  const id = apply()
  expect(item(id)).toMatchObject({ cashcoins: 100, ulimit: 0, starid: 1, stationid: 801 })
  exchange(FAN!, item(id))
  expect(apply({ id, cashcoins: '80' })).toBe(id)
  expect(item(id)).toMatchObject({ cashcoins: 80, cnums: 1, attchs: { thumbs: form.thumbs } })
  // One towel has been exchanged, so the stock can't drop to 0.
  expect(() => apply({ id, csize: '0' })).toThrow('已兑换1件')
  // Another station's item is treated as if it didn't exist.
  expect(() => apply({ id }, OTHER_HEAD)).toThrow('该物品不存在')
})

test.each([
  ['another price', { cashcoins: '80' }, '价格有变动'],
  ['another name', { name: '旧毛巾' }, '内容有变动'],
])('an exchange is refused if the item has %s by now', (_, changes, says) => {
  const id = apply()
  // Remembers what the user saw before the station's edit below.
  const { name, cashcoins: payable } = item(id)
  apply({ id, ...changes })
  const call = { me: FAN!, body: { id, name, payable } } as never as Call
  expect(() => handlers['/square/index/doCash']!(call)).toThrow(says)
})

test.each([
  ['for a negative price', { cashcoins: '-5' }, HEAD],
  ['for a fraction of a coin', { cashcoins: '0.5' }, HEAD],
  ['without a station', {}, FAN],
  ['without the right', {}, FINANCE],
])("an item can't be offered %s", (_, fields, who) => {
  expect(() => apply(fields, who)).toThrow()
})
