import { readFile } from '@/platform/files'
import { compressImage, releaseFile } from '@/platform/media'
import { upload, type Upload } from '@/platform/upload'
import { filmWithoutPlace, removePlace } from './cameraTags'
import { APIPATH } from './config'
import {
  ApiError,
  ask,
  checkSignIn,
  getFileAPIURL,
  getSAPI,
  getToken,
  isSignedOut,
  showToast,
  sleep,
  succeeded,
  writeLog,
  type ApiReply,
  type Picture,
} from './core'
import { normalizeReply } from './core/normalize'

/** Uploads files to the service. `appdir` is the folder in which the service stores them. */

const TOO_BIG = 1572864
const REFUSED = '文件上传失败了哟!请重试.'
const BROKEN = '网络抖了一下,图片上传失败啦.'

/** An upload without a response, or whose sign-in has ended. Other uploads would fail, too. */
export class InterruptedUpload extends ApiError {}

/** An upload that the service didn't refuse, but failed to process. Other uploads may succeed. */
export class FailedUpload extends ApiError {}

/** Pause (s) before a second attempt. A phone often has a connection again after a moment. */
const PAUSE = 3

/**
 * Uploads a file that the service only stores, so sending it again does no harm. After the time limit there is no second
 * attempt, because the user has already waited for so long.
 */
const uploadTwice = (form: Upload) =>
  upload(form).catch(async (error: Error) => {
    if (error.name === 'TimeoutError') throw error
    await sleep(PAUSE)
    return upload(form)
  })

export interface UploadedImage {
  /** Path of the picture on the service. */
  thumb: string
  thumbnail?: string
  /** Transaction number that the service read from a screenshot of a transfer. Without it, `msg` may tell why. */
  serialno?: string
  msg?: string
}

export interface UploadedMedia {
  code: number
  media: { thumb: string; thumbnail?: string }
}

/** Whether a path belongs to a file that is already on the service. */
function isRemote(path: string): boolean {
  return /^(http|\/upfile)/.test(path) && !path.includes('//tmp/')
}

const uploaded = (path: string) => ({ thumb: path, thumbnail: path })

/** Reads a file for the upload, without the location where a picture or video was taken. */
async function toSend(path: string): Promise<Blob> {
  const file = await readFile(path)
  if (file.type.startsWith('video/')) return filmWithoutPlace(file)
  if (!/^(image\/|$)/.test(file.type)) return file
  const bytes = new Uint8Array(await file.arrayBuffer())
  removePlace(bytes)
  return new Blob([bytes], { type: file.type })
}

/**
 * Uploads a file for the signed-in user and returns the response. Throws if the service refuses it. All files that
 * users pick are sent by this function.
 */
export async function sendFile<Reply extends ApiReply>(
  { path, ...form }: Omit<Upload, 'content'> & { path: string },
  {
    refused = () => undefined,
    send = upload,
  }: { refused?: (status: number) => ApiError | undefined; send?: typeof upload } = {},
): Promise<Reply> {
  const token = getToken()
  const headers = token ? { SIGNATURE: token } : undefined
  const response = await toSend(path)
    .then((content) => send({ ...form, content, headers }))
    .catch((error) => {
      writeLog(1, error)
      throw new InterruptedUpload(500, BROKEN)
    })
  const refusal = refused(response.status)
  if (refusal) throw refusal
  let reply: Reply | undefined
  try {
    reply = JSON.parse(response.text) as Reply
    normalizeReply(reply)
  } catch {
    // A response that isn't JSON is handled like a missing one: a proxy or a notice of maintenance has answered.
  }
  checkSignIn(reply, token, true)
  if (succeeded(reply)) return reply
  const msg = reply?.msg || REFUSED
  if (isSignedOut(reply)) throw new InterruptedUpload(400, msg)
  const isTooLarge = response.status === 413
  const hasFailed = response.status >= 500 || (!reply && !isTooLarge)
  throw new (hasFailed ? FailedUpload : ApiError)(400, msg)
}

/** Form fields that the service expects for pictures and media. */
const inForm = (fields: Record<string, string | number>) => ({
  field: 'upfile',
  fields: { ...fields, name: 'upfile', debug: 0 },
})

/** Finished uploads. A form that is sent again then names the same files, so the service recognises it as a retry. */
const images = new WeakMap<object, UploadedImage>()
const media = new WeakMap<object, UploadedMedia>()

/** Uploads a picture, unless it was uploaded before. Compresses large ones first. */
export async function upfile(file: Picture, appdir: string, issnap = 0): Promise<UploadedImage> {
  if (isRemote(file.path)) return uploaded(file.path)
  const known = images.get(file)
  if (known) return known
  let { path } = file
  if (file.size > TOO_BIG) {
    path = await compressImage(path, 50).catch(() => {
      throw new ApiError(500, '可能图片太大啦！请先压缩或截取一下图片再试试哟.')
    })
  }
  const url = getSAPI() + APIPATH.upfile_image
  const form = { url, path, ...inForm({ appdir, issnap }) }
  const sent = sendFile<ApiReply & { image: UploadedImage }>(form, { send: uploadTwice })
  // The compressed copy is no longer needed.
  if (path !== file.path) void sent.catch(() => {}).then(() => releaseFile(path))
  const { image } = await sent
  images.set(file, image)
  return image
}

/** Uploads a media file unchanged, unless it was uploaded before. */
export async function uploader(
  file: { path: string },
  appdir: string,
  starid = 0,
  issnap = 0,
): Promise<UploadedMedia> {
  if (isRemote(file.path)) return { code: 0, media: uploaded(file.path) }
  const known = media.get(file)
  if (known) return known
  const url = getFileAPIURL() + APIPATH.upfile_media
  const form = { url, path: file.path, ...inForm({ starid, issnap, appdir }) }
  const reply = await sendFile<UploadedMedia>(form, {
    refused: (status) =>
      status === 200 ? undefined : new ApiError(status, '文件上传失败,可能视频太大哟.'),
    send: uploadTwice,
  })
  media.set(file, reply)
  return reply
}

/** Uploads a picture that is given as text: a data URL or Base64. */
export async function stream(
  data: string,
  appdir: string,
  issnap = 0,
): Promise<UploadedImage | false> {
  if (isRemote(data)) return uploaded(data)
  const body = { data, appdir, issnap, debug: 0 }
  const reply = await ask<{ image: UploadedImage }>(APIPATH.upfile_stream, body, {
    scramble: false,
    handlesFailure: true,
  })
  if (succeeded(reply)) return reply.image
  showToast(reply?.msg || '目前网络拥堵,数据上传失败.')
  return false
}
