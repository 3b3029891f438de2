import { beforeEach, expect, test, vi } from 'vitest'
import { getToken, setToken } from './core'
import { upfile, uploader } from './uploads'

vi.mock('@/platform/media', () => ({
  compressImage: () => Promise.resolve('blob:small'),
  releaseFile: vi.fn(),
}))
vi.mock('@/platform/upload', () => ({ upload: vi.fn() }))
const { upload } = await import('@/platform/upload')

beforeEach(() => void vi.clearAllMocks())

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
