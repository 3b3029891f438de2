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
  showToast,
  succeeded,
  writeLog,
  type ApiReply,
  type Picture,
} from './core'

/** Files on their way to the service; `appdir` names the folder under which it files them. */

const TOO_BIG = 1572864
const REFUSED = '文件上传失败了哟!请重试.'
const BROKEN = '网络抖了一下,图片上传失败啦.'

export interface UploadedImage {
  /** Path of the picture on the service. */
  thumb: string
  thumbnail?: string
  /** Number that the service read off a transfer screenshot. */
  serialno?: string
}

export interface UploadedMedia {
  code: number
  media: { thumb: string; thumbnail?: string }
}

/** Whether a path names a file that the service has already. */
function isRemote(path: string): boolean {
  return /^(http|\/upfile)/.test(path) && !path.includes('//tmp/')
}

const uploaded = (path: string) => ({ thumb: path, thumbnail: path })

/** A file as it may leave the phone: nobody learns from a picture or film where it was taken. */
async function toSend(path: string): Promise<Blob> {
  const file = await readFile(path)
  if (file.type.startsWith('video/')) return filmWithoutPlace(file)
  if (!/^(image\/|$)/.test(file.type)) return file
  const bytes = new Uint8Array(await file.arrayBuffer())
  removePlace(bytes)
  return new Blob([bytes], { type: file.type })
}

/**
 * Sends a file in the user's name and gives the reply; a reply that says no is thrown. Whatever people pick
 * goes this way.
 */
export async function sendFile<Reply extends ApiReply>(
  { path, ...form }: Omit<Upload, 'content'> & { path: string },
  refused: (status: number) => ApiError | undefined = () => undefined,
): Promise<Reply> {
  const token = getToken()
  const headers = token ? { SIGNATURE: token } : undefined
  const response = await toSend(path)
    .then((content) => upload({ ...form, content, headers }))
    .catch((error) => {
      writeLog(1, error)
      throw new ApiError(500, BROKEN)
    })
  const refusal = refused(response.status)
  if (refusal) throw refusal
  let reply: Reply | undefined
  try {
    reply = JSON.parse(response.text) as Reply
  } catch {
    // An answer that is no JSON says as little as none.
  }
  checkSignIn(reply, token, true)
  if (!succeeded(reply)) throw new ApiError(400, reply?.msg || REFUSED)
  return reply
}

/** The form in which the service takes pictures and media. */
const inForm = (fields: Record<string, string | number>) => ({
  field: 'upfile',
  fields: { ...fields, name: 'upfile', debug: 0 },
})

/** What has arrived. A form that is sent again names the same files, and so is the same to the service. */
const images = new WeakMap<object, UploadedImage>()
const media = new WeakMap<object, UploadedMedia>()

/** Uploads a picture, once; a large one is compressed first. */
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
  const sent = sendFile<ApiReply & { image: UploadedImage }>(form)
  // The compressed copy has served.
  if (path !== file.path) void sent.catch(() => {}).then(() => releaseFile(path))
  const { image } = await sent
  images.set(file, image)
  return image
}

/** Uploads a media file as it is, once. */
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
  const reply = await sendFile<UploadedMedia>(form, (status) =>
    status === 200 ? undefined : new ApiError(status, '文件上传失败,可能视频太大哟.'),
  )
  media.set(file, reply)
  return reply
}

/** Uploads a picture that is at hand as text: a data address or Base64. */
export async function stream(
  data: string,
  appdir: string,
  issnap = 0,
): Promise<UploadedImage | false> {
  if (isRemote(data)) return uploaded(data)
  const body = { data, appdir, issnap, debug: 0 }
  const reply = await ask<{ image: UploadedImage }>(APIPATH.upfile_stream, body, {
    scramble: false,
  })
  if (succeeded(reply)) return reply.image
  showToast(reply?.msg || '目前网络拥堵,数据上传失败.')
  return false
}
