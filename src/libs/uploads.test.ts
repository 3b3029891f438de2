import { Blob } from 'node:buffer'
import exifr from 'exifr'
import sharp from 'sharp'
import { beforeEach, expect, test, vi } from 'vitest'
import { getToken, setToken } from './core'
import { FailedUpload, upfile, uploader } from './uploads'

vi.mock('@/platform/media', () => ({
  compressImage: () => Promise.resolve('blob:small'),
  releaseFile: vi.fn(),
}))
vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
vi.mock('@/platform/files', () => ({ readFile: (path: string) => Promise.resolve(files[path]) }))
vi.mock('@/platform/upload', () => ({ upload: vi.fn() }))
const { upload } = await import('@/platform/upload')

beforeEach(() => void vi.clearAllMocks())

const answers = (status: number, text: string) =>
  vi.mocked(upload).mockResolvedValue({ status, text })
// The Blob of the test's DOM can't be read, so use the one from Node.js.
vi.stubGlobal('Blob', Blob)
const files: Record<string, Blob> = {
  'blob:picture': new Blob(['a picture']),
  'blob:small': new Blob(['a small one']),
  'blob:video': new Blob(['a video'], { type: 'video/mp4' }),
}
const picture = (size: number, path = 'blob:picture') => ({ path, size })
const sent = () =>
  Promise.all(vi.mocked(upload).mock.calls.map(([{ content }]) => content.arrayBuffer()))

test('only large pictures are compressed, and uploaded ones are not sent again', async () => {
  const image = { thumb: '/upfile/avatar/1.jpg' }
  answers(200, JSON.stringify({ code: 0, image }))
  const small = picture(1572864)
  expect(await upfile(small, 'avatar')).toEqual(image)
  expect(await upfile(small, 'avatar')).toEqual(image)
  await upfile(picture(1572865), 'avatar')
  const texts = (await sent()).map((bytes) => new TextDecoder().decode(bytes))
  expect(texts).toEqual(['a picture', 'a small one'])

  const path = '/upfile/avatar/1.jpg'
  const there = { thumb: path, thumbnail: path }
  expect(await upfile(picture(9, path), 'avatar')).toEqual(there)
  expect(await uploader({ path }, 'star')).toEqual({ code: 0, media: there })
  expect(upload).toHaveBeenCalledTimes(2)
})

test('pictures are uploaded without their location by both functions', async () => {
  const photo = await sharp({ create: { width: 9, height: 9, channels: 3, background: '#ffd300' } })
    .withExif({
      IFD0: { Make: 'Canon' },
      IFD3: { GPSLatitudeRef: 'N', GPSLatitude: '31/1 13/1 30/1' },
    })
    .jpeg()
    .toBuffer()
  const tagsIn = (bytes: Uint8Array) =>
    exifr.parse(bytes.subarray(Buffer.from(bytes).indexOf('II*\0')), { gps: true })
  expect(await tagsIn(new Uint8Array(photo))).toHaveProperty('GPSLatitude')
  files['blob:photo'] = new Blob([new Uint8Array(photo)], { type: 'image/jpeg' })
  answers(200, '{"code":0}')
  await upfile(picture(9, 'blob:photo'), 'market')
  await uploader({ path: 'blob:photo' }, 'star')
  for (const bytes of await sent()) {
    const tags = await tagsIn(new Uint8Array(bytes))
    expect(tags).toMatchObject({ Make: 'Canon' })
    expect(tags).not.toHaveProperty('GPSLatitude')
  }
  expect(upload).toHaveBeenCalledTimes(2)
})

test('videos are uploaded without their location, and their frames stay unchanged', async () => {
  const part = (name: string, content: string) => {
    const part = Buffer.from(`    ${name}${content}`, 'latin1')
    part.writeUInt32BE(part.length)
    return part
  }
  const filmFrom = (place: string) =>
    Buffer.concat([
      part('ftyp', 'isommp42'),
      part('moov', `\xa9xyz\0\x12\x15\xc7${place}\0\xff`),
      part('mdat', '+31.2304+121.4737/'),
    ])
  files['blob:film'] = new Blob([filmFrom('+31.2304+121.4737/')], { type: 'video/mp4' })
  answers(200, '{"code":0}')
  await uploader({ path: 'blob:film' }, 'detailtask')
  expect(Buffer.from((await sent())[0]!)).toEqual(filmFrom('+00.0000+000.0000/'))
})

test.each([
  [200, '{"code":3,"msg":"图片违规"}', 400, '图片违规'],
  [200, '<html>', 400, '文件上传失败了哟!请重试.'],
  [413, '', 413, '文件上传失败,可能视频太大哟.'],
])('an upload with the response %i %s reports why it failed', async (status, text, code, msg) => {
  answers(status, text)
  await expect(uploader({ path: 'blob:video' }, 'star')).rejects.toMatchObject({ code, msg })
})

test('an upload with an expired token signs the user out', async () => {
  setToken('a token')
  answers(200, '{"code":99999,"msg":"登录已失效"}')
  await expect(upfile(picture(9), 'avatar')).rejects.toMatchObject({ msg: '登录已失效' })
  expect(getToken()).toBe('')
})

test.each([
  [200, true],
  [404, true],
  [413, false],
])(
  'a web page with status %i instead of a response is a failure, not a refusal: %s',
  async (status, is) => {
    answers(status, '<html>')
    const error: unknown = await upfile(picture(9), 'avatar').catch((error: unknown) => error)
    expect(error instanceof FailedUpload).toBe(is)
  },
)

const broken = new TypeError('Failed to fetch')
const late = new DOMException('timed out', 'TimeoutError')

const stored = { thumb: '/upfile/avatar/2.jpg' }
const failed = { code: 500, msg: '网络抖了一下,图片上传失败啦.' }

test.each([
  ['a short failure', [broken], 2, stored],
  ['a lost network', [broken, broken], 2, failed],
  ['a service that does not respond', [late], 1, failed],
])('after %s, an upload is sent once more at most', async (_, failures, attempts, result) => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  answers(200, JSON.stringify({ code: 0, image: stored }))
  for (const failure of failures) vi.mocked(upload).mockRejectedValueOnce(failure)
  const sent = upfile(picture(9), 'avatar').catch((error: unknown) => error)
  await vi.waitFor(() => expect(upload).toHaveBeenCalled())
  await vi.advanceTimersByTimeAsync(3000)
  vi.useRealTimers()
  expect(await sent).toMatchObject(result)
  expect(upload).toHaveBeenCalledTimes(attempts)
})
