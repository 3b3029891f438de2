import sharp from 'sharp'
import { beforeEach, expect, test } from 'vitest'
import { LARGE } from '@/areas/star/posting'
import type { PicturePost } from '@/areas/star/mediav2Srv'
import { handlers, refuse, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import { operator } from '../../core/operator'
import { walletOf } from '../user/wallet'
import './pictureHandlers'
import './posting'
import { popularTags } from './tags'

beforeEach(resetRecords)

const [FAN, FRIEND, STATION, WRITER] = db.users.map(({ id }) => id) as [
  number,
  number,
  number,
  number,
]
const LINXIA = 1

async function call<Reply = object>(who: number, path: string, body: object = {}) {
  const me = db.users.find(({ id }) => id === who)!
  return (await handlers[`/starv2${path}`]!({ body, me, user: me } as Call)) as Reply
}
const detail = async (id: number) =>
  (await call<{ datas: PicturePost }>(FAN, '/medias/detail', { id })).datas
const feed = async () =>
  (await call<{ list: PicturePost[] }>(FAN, '/medias/dolist', { starid: LINXIA })).list

/** Uploads a photo with the rotation flag that phones set. */
async function upload(camera?: string) {
  const plain = sharp({ create: { width: 1600, height: 1200, channels: 3, background: '#9cf' } })
  const photo = plain.jpeg().withMetadata({ orientation: 6 })
  if (camera) photo.withExif({ IFD0: { Make: camera } })
  const path = `/upfile/star/${crypto.randomUUID()}.jpg`
  db.files.set(path, { type: 'image/jpeg', bytes: new Uint8Array(await photo.toBuffer()) })
  return path
}
const post = async (who: number, count = 1, more: object = {}) => {
  const src = await upload()
  const medias = Array.from({ length: count }, () => ({ src, ads: src, issquare: 1, ...more }))
  await call(who, '/medias/domedia', { starid: LINXIA, medias })
}

test('readers get an upright copy without camera data', async () => {
  await post(FAN)
  const [{ ads, src, lsize }] = (await feed()) as [PicturePost]
  expect(JSON.parse(lsize as never)).toEqual({ width: 1200, height: 1600 })
  for (const path of [ads, src]) {
    const { width, height, orientation } = await sharp(db.files.get(path)!.bytes).metadata()
    expect([height! / width!, orientation]).toEqual([expect.closeTo(4 / 3), undefined])
  }
})

test('a truncated picture is shown as far as it goes, and other files are refused', async () => {
  const src = await upload()
  const file = db.files.get(src)!
  const cutTo = (length: number) =>
    db.files.set(src, { ...file, bytes: file.bytes.slice(0, length) })
  const send = () => call(FAN, '/medias/domedia', { starid: LINXIA, medias: [{ src }] })
  cutTo(file.bytes.length / 2)
  await send()
  const [newest] = await feed()
  expect(newest!.ads).toMatch('/upfile/copy/')
  cutTo(10)
  await expect(send()).rejects.toThrow('图片无法读取')
})

test('a long screenshot is shown whole', async () => {
  const long = sharp({ create: { width: 100, height: 20_000, channels: 3, background: '#9cf' } })
  const src = '/upfile/star/long.png'
  db.files.set(src, { type: 'image/png', bytes: new Uint8Array(await long.png().toBuffer()) })
  await call(FAN, '/medias/domedia', { starid: LINXIA, medias: [{ src }] })
  const [newest] = await feed()
  const { width, height } = await sharp(db.files.get(newest!.src)!.bytes).metadata()
  expect(height! / width!).toBeCloseTo(200, -1)
})

test('users can post 30 pictures a day, certified authors 60', async () => {
  const left = async (who: number) => (await call<{ lnums: number }>(who, '/stats')).lnums
  expect([await left(FAN), await left(WRITER), await left(STATION)]).toEqual([30, 60, 2])
  await expect(post(STATION, 3)).rejects.toThrow('还可以发布2张')
  await post(STATION, 2)
  await expect(post(STATION)).rejects.toThrow('明天再来')
})

test('only certified authors can post original works, and earn coins with them', async () => {
  const coins = () => [FAN, WRITER].map((who) => walletOf(who).last_coin)
  const [fan, writer] = coins() as [number, number]
  await post(FAN, 1, { original: 1 })
  await post(WRITER, 2, { original: 1 })
  expect((await feed()).slice(0, 3).map(({ original }) => original)).toEqual([1, 1, 0])
  expect(coins()).toEqual([fan, writer + 10])
})

test.each([
  ['a large photo', 'SONY', LARGE, 1],
  ['a small photo', 'SONY', 0, 0],
  ['a large drawing', undefined, LARGE, 0],
])('the service rates the quality of %s itself', async (_, camera, more, quality) => {
  const src = await upload(camera)
  const { bytes } = db.files.get(src)!
  const larger = new Uint8Array(bytes.length + more)
  larger.set(bytes)
  db.files.set(src, { type: 'image/jpeg', bytes: larger })
  const medias = [{ src, attribute: { Make: 'Canon' }, quality: 1 }]
  await call(FAN, '/medias/domedia', { starid: LINXIA, medias })
  expect((await feed())[0]!.quality).toBe(quality)
})

test('a tag that is repeated on one picture counts once for its popularity', async () => {
  const { tagid } = await call<{ tagid: number }>(FAN, '/tags/addtags', {
    starid: LINXIA,
    name: '刷屏',
  })
  await post(FAN, 1, { tags: Array.from({ length: 300 }, () => ({ tagid })) })
  expect(popularTags()[0]).not.toEqual({ name: '刷屏' })
})

test('a tag name is reused, and other users can only suggest to delete a tag', async () => {
  const make = (name: string) =>
    call<{ tagid: number }>(FAN, '/tags/addtags', { starid: LINXIA, name })
  const { tagid } = await make('周年灯牌')
  expect(await make(' 周年灯牌 ')).toEqual({ tagid })
  await expect(make(' ')).rejects.toThrow('请输入标签名称')
  const signedOut = {
    body: { starid: LINXIA, name: '路人' },
    get me() {
      return refuse('请先登录')
    },
  }
  expect(() => handlers['/starv2/tags/addtags']!(signedOut as unknown as Call)).toThrow('请先登录')

  await post(FAN, 1, { tags: [{ tagid, name: 'x', pos: { x: 375, y: -500 } }] })
  const [{ id: mediaid }] = (await feed()) as [PicturePost]
  const tags = async () => (await detail(mediaid)).tags!
  const [tag] = await tags()
  expect(tag).toMatchObject({ name: '周年灯牌', pos: { x: 375, y: -500 }, userid: FAN })

  const remove = (who: number, remark = '') =>
    call(who, '/tags/deltags', { mediaid, id: tag!.id, tagid, remark })
  await expect(remove(FRIEND)).rejects.toThrow('请输入删除理由')
  await remove(FRIEND, '不是灯牌')
  expect(await tags()).toHaveLength(1)
  const body = JSON.stringify({ id: 701 })
  await operator.request(`/suggestions/${encodeURIComponent('通过')}`, { method: 'POST', body })
  expect(await tags()).toEqual([])
})
