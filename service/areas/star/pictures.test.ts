import { beforeEach, expect, test } from 'vitest'
import type { PicturePost } from '@/areas/star/mediav2Srv'
import { GRANTED, OPEN } from '@/areas/star/reviewCase'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import { operator } from '../../core/operator'
import { creditCoins, walletOf } from '../user/wallet'
import './comments'
import './pictureHandlers'
import { suggestions } from './suggestions'

beforeEach(resetRecords)

const [FAN, FRIEND] = db.users.map(({ id }) => id) as [number, number]
const call = <Reply = object>(who: number | undefined, path: string, body: object = {}) => {
  const me = db.users.find(({ id }) => id === who)!
  const sent = { body, me, user: me, origin: 'http://x' } as Call
  return handlers[`/starv2${path}`]!(sent) as Reply
}
const feed = (who: number | undefined, args: object = {}) =>
  call<{ list: PicturePost[] }>(who, '/medias/dolist', { limit: 100, ...args }).list
const detail = (who: number | undefined, id: number) =>
  call<{ datas: PicturePost }>(who, '/medias/detail', { id }).datas

test('the feed depends on star, sorting, search and viewer', () => {
  const all = feed(undefined)
  const linxia = feed(FAN, { starid: 1 })
  expect(linxia).toHaveLength(45)
  expect(linxia.length + feed(FAN, { starid: 3 }).length).toBeGreaterThan(all.length)
  const heat = feed(FAN, { starid: 1, sorts: 1 }).map(({ likes, comments }) => likes + comments)
  expect(heat).toEqual(heat.toSorted((one, other) => other - one))
  const followed = new Set(feed(FAN, { sorts: 2 }).map(({ userid }) => userid))
  expect([...followed].sort()).toEqual([10086202, 10086205])
  expect(feed(FAN, { query: '生日灯箱' }).length).toBeGreaterThan(5)
  expect(feed(FAN, { query: '沈星禾' }).every(({ starid }) => starid === 3)).toBe(true)

  const { id } = linxia[0]!
  call(FAN, '/mine/dofilter', { reftype: 2, refid: id })
  expect(feed(FAN, { starid: 1 }).some((row) => row.id === id)).toBe(false)
  expect(feed(FRIEND, { starid: 1 }).some((row) => row.id === id)).toBe(true)
})

test('authors delete their pictures, other users can only suggest it', async () => {
  const theirs = feed(FRIEND).find(({ userid }) => userid === FAN)!.id
  call(FRIEND, '/medias/dodelete', { id: theirs, remark: '不是本人拍的' })
  expect(detail(FRIEND, theirs).id).toBe(theirs)
  expect(() => call(FRIEND, '/medias/dodelete', { id: theirs })).toThrow('等待审核')
  const body = JSON.stringify({ id: 701 })
  await operator.request(`/suggestions/${encodeURIComponent('通过')}`, { method: 'POST', body })
  expect(() => detail(FAN, theirs)).toThrow('不存在')

  const own = feed(FAN).find(({ userid }) => userid === FAN)!.id
  call(FRIEND, '/medias/dodelete', { id: own, remark: '太糊了' })
  expect(suggestions.list[0]).toMatchObject({ refid: own, status: OPEN })
  call(FAN, '/medias/dodelete', { id: own })
  expect(suggestions.list[0]).toMatchObject({ refid: own, status: GRANTED })
  expect(() => detail(FRIEND, own)).toThrow('不存在')
  expect(() => call(FRIEND, '/likes/dolike', { reftype: 2, id: own })).toThrow('不存在')
})

test('an original costs one coin once, and only its buyers get the link', async () => {
  const [{ id }] = feed(FAN) as [PicturePost]
  const buy = (who: number) =>
    call<Promise<{ link: string }>>(who, '/mine/download', { mediaid: id })
  await expect(buy(FRIEND)).rejects.toThrow('Kiv币不足')
  creditCoins(FRIEND, 2, '')
  const { link } = await buy(FRIEND)
  expect(await buy(FRIEND)).toEqual({ link })
  expect(walletOf(FRIEND).last_coin).toBe(1)
  expect(db.files.get(link.slice('http://x'.length))!.type).toBe('image/jpeg')
  expect(JSON.stringify(detail(FAN, id))).not.toContain(link.slice(-20))
  expect([detail(FRIEND, id).download, detail(FAN, id).download]).toEqual([1, 0])
})

test('the number of comments includes replies, and only their authors can delete them', () => {
  const { id: refid, comments } = feed(FAN).find((row) => row.comments)!
  const say = (who: number, more: object = {}) =>
    call<{ id: number }>(who, '/comments/docomment', { refid, text: ' 好看 ', ...more }).id
  const lineid = say(FAN)
  const reply = say(FRIEND, { lineid, pid: lineid, user: { userid: FAN }, touser: { userid: 1 } })
  expect(detail(FAN, refid).comments).toBe(comments + 2)
  const thread = () => call<{ list: object[] }>(FAN, '/comments/dolist', { refid, lineid }).list
  expect(thread()).toMatchObject([{ userid: FRIEND, touserid: FAN, text: '好看' }])
  expect(() => say(FAN, { text: '  ' })).toThrow('请输入')
  expect(() => call(FAN, '/comments/dodelete', { id: reply })).toThrow('自己的评论')
  call(FRIEND, '/comments/dodelete', { id: reply })
  expect(thread()).toEqual([])
})
