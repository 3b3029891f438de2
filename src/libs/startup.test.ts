import { beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/events'
import { fakeService } from '@/testing'
import { Storage } from './config'
import { getToken, setToken } from './core'
import { apVersion, bootStrap, gpVersion, loadImage, upfile, uploader, webImEvent } from './startup'

vi.mock('@/platform/pages', () => ({ replacePage: vi.fn() }))
vi.mock('@/platform/media', () => ({
  compressImage: () => Promise.resolve('blob:small'),
  releaseFile: vi.fn(),
}))
vi.mock('@/platform/upload', () => ({ upload: vi.fn() }))
vi.mock('@/platform/push', () => ({ onPushTap: vi.fn(), pushProviders: () => Promise.resolve([]) }))
const { upload } = await import('@/platform/upload')

const SAVED = new Map<string, Response>()
vi.stubGlobal('caches', {
  open: () =>
    Promise.resolve({
      put: (path: string, response: Response) => void SAVED.set(path, response),
      match: (path: string) => Promise.resolve(SAVED.get(path)?.clone()),
      delete: (path: string) => Promise.resolve(SAVED.delete(path)),
    }),
})

beforeEach(() => {
  localStorage.clear()
  SAVED.clear()
  vi.clearAllMocks()
})

test('a phone without push service reports itself all the same', async () => {
  const sent = fakeService({ '/tools/bootStrap': { code: 0, vitem: { version: 373 } } })
  expect(await bootStrap()).toEqual({ version: 373 })
  expect(sent[0]!.body).toMatchObject({ appCode: 'zelvo', pushid: '', version: 372 })
})

test('a report that fails leaves no version from an earlier start, but where to fetch one', async () => {
  const url = 'https://zelvo.example/app.apk'
  let reply: object = { code: 0, vitem: { version: 373 }, nver: { version: 373, url } }
  fakeService({ '/tools/bootStrap': () => reply })
  await bootStrap()
  expect(gpVersion()).toEqual({ version: 373, url })
  reply = { code: 5 }
  expect(await bootStrap()).toBeNull()
  expect(apVersion()).toBeUndefined()
  expect(gpVersion()).toMatchObject({ url })
  expect(localStorage.getItem(Storage.onCliPushID)).toBe('""')
})

const answers = (status: number, text: string) =>
  vi.mocked(upload).mockResolvedValue({ status, text })
const picture = (size: number, path = 'blob:picture') => ({ path, size })

test('only a large picture is compressed, and one that the service has is not sent', async () => {
  const image = { thumb: '/upfile/avatar/1.jpg' }
  answers(200, JSON.stringify({ code: 0, image }))
  expect(await upfile(picture(1572864), 'avatar')).toEqual(image)
  await upfile(picture(1572865), 'avatar')
  expect(vi.mocked(upload).mock.calls.map(([{ path }]) => path)).toEqual([
    'blob:picture',
    'blob:small',
  ])

  const path = '/upfile/avatar/1.jpg'
  const there = { thumb: path, thumbnail: path }
  expect(await upfile(picture(9, path), 'avatar')).toEqual(there)
  expect(await uploader({ path }, 'star')).toEqual({ code: 0, media: there })
  expect(upload).toHaveBeenCalledTimes(2)
})

test.each([
  [200, '{"code":3,"msg":"图片违规"}', 400, '图片违规'],
  [200, '<html>', 400, '文件上传失败了哟!请重试.'],
  [413, '', 413, '文件上传失败,可能视频太大哟.'],
])('an upload that is answered with %i %s says why it failed', async (status, text, code, msg) => {
  answers(status, text)
  await expect(uploader({ path: 'blob:video' }, 'star')).rejects.toMatchObject({ code, msg })
})

test('an upload tells when the sign-in has ended', async () => {
  setToken('a token')
  answers(200, '{"code":99999,"msg":"登录已失效"}')
  await expect(upfile(picture(9), 'avatar')).rejects.toMatchObject({ msg: '登录已失效' })
  expect(getToken()).toBe('')
})

test('an upload without a network says so', async () => {
  vi.mocked(upload).mockRejectedValue(new TypeError('offline'))
  await expect(upfile(picture(9), 'avatar')).rejects.toMatchObject({
    code: 500,
    msg: '网络抖了一下,图片上传失败啦.',
  })
})

test('a picture is downloaded once, and kept only when it came whole', async () => {
  let answer = () => new Response('', { status: 404 })
  const sent = fakeService({ 'https://img.example/a.png': () => answer() })
  const load = () => loadImage('https://img.example/a.png')
  await expect(load()).rejects.toBe('downloadFile File Error')
  answer = () => new Response(new ReadableStream({ start: (body) => body.error(new Error('cut')) }))
  await expect(load()).rejects.toBe('downloadFile File Error')
  expect(SAVED.size).toBe(0)

  answer = () => new Response('picture')
  const [first, second] = await Promise.all([load(), load()])
  expect([second, await load()]).toEqual([first, first])
  expect(sent).toHaveLength(3)
  SAVED.clear()
  await load()
  expect(sent).toHaveLength(4)
})

test('unread messages are counted from the conversations, then one by one', () => {
  vi.useFakeTimers()
  const conversation = (touserid: number, unreads: number) => ({
    touserid,
    reftype: 1,
    refid: 7,
    unreads,
  })
  const userSrv = {
    config: { webims: 0 },
    resetWebIMmsgs: ({ webims }: { webims: number }) => void (userSrv.config.webims = webims),
  }
  const imSrv = {
    users: [conversation(1, 2), conversation(2, 0), conversation(3, 5)],
    setUserUnread: vi.fn(),
  }
  webImEvent({ imSrv, userSrv })
  vi.advanceTimersByTime(5000)
  expect(userSrv.config.webims).toBe(7)

  const message = (fromid: number) => {
    const msg = JSON.stringify({ fromid, oreftype: 1, orefid: 7 })
    emit('onWebImChat', { ostype: 1, nums: 1, msg: { apcode: 255, msg } })
  }
  message(2)
  message(99)
  expect(userSrv.config.webims).toBe(9)
  expect(imSrv.setUserUnread.mock.calls).toEqual([[{ idx: 1, stats: 1 }]])
  vi.useRealTimers()
})
