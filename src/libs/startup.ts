import { appVersion, systemInfo } from '@/platform/device'
import { removeFile, savedFile, saveDownload } from '@/platform/files'
import { emit, listen } from '@/platform/events'
import { compressImage, releaseFile } from '@/platform/media'
import { hideLoading, showLoading } from '@/platform/notice'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { upload, type Upload } from '@/platform/upload'
import { APIPATH, EVENTS, Storage } from './config'
import {
  ApiError,
  ask,
  checkSignIn,
  getFileAPIURL,
  getImage,
  getSAPI,
  getToken,
  httpRequest,
  md5Str,
  parseAttachments,
  showToast,
  succeeded,
  writeLog,
  type ApiReply,
  type Picture,
} from './core'
import { initPush } from './push'

/** A version of the app that the service offers. */
export interface VersionItem {
  /** Its version code. */
  version?: number
  /** Its name for people. */
  vercode?: string
  /** 1 when nobody may go on without it. */
  isupdate?: number
  /** What is new in it. */
  memo?: string
  /** An installation package, or a page. */
  url?: string
  [field: string]: unknown
}

/** The id under which push messages reach this phone; empty when it has no push service. */
async function pushClient(): Promise<string> {
  try {
    return await initPush()
  } catch (error) {
    writeLog(3, error)
    return ''
  }
}

/** Reports the start of the app and keeps what the service says of newer versions. */
export async function bootStrap(): Promise<VersionItem | null> {
  const { platform, imei, uuid, vendor, model, screenWidth, screenHeight, system } = systemInfo()
  const id = imei || uuid
  const device = `${vendor}/${model}`
  const pushid = await pushClient()
  removeStorage(Storage.onApVersion)
  setStorage(Storage.onCliPushID, pushid)
  try {
    const reply = await httpRequest<ApiReply & { vitem: VersionItem; nver?: VersionItem }>(
      APIPATH.tools_bootStrap,
      {
        appCode: 'zelvo',
        ostype: platform.toLowerCase() === 'android' ? 0 : 1,
        pushid,
        device,
        devices: {
          device,
          screen: `${screenWidth}*${screenHeight}`,
          system,
          clientid: id,
          platform,
        },
        plform: platform,
        version: appVersion.code,
        vercode: appVersion.name,
        uniqueid: id,
      },
      true,
    )
    if (!succeeded(reply)) return null
    setStorage(Storage.onApVersion, reply.vitem)
    if (reply.nver?.url) setStorage(Storage.apApVersion, reply.nver)
    return reply.vitem
  } catch (error) {
    writeLog(3, error)
    return null
  }
}

export const apVersion = () => getStorage<VersionItem>(Storage.onApVersion)

/** The version to point people to: the one that can be fetched. */
export function gpVersion(): VersionItem | undefined {
  const current = apVersion()
  return current?.url ? current : getStorage<VersionItem>(Storage.apApVersion)
}

export const pushID = () => getStorage<string>(Storage.onCliPushID) ?? ''

/* Uploads. `appdir` names the folder under which the service files them. */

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
export function isRemote(path: string): boolean {
  return /^(http|\/upfile)/.test(path) && !path.includes('//tmp/')
}

const uploaded = (path: string) => ({ thumb: path, thumbnail: path })

/** Sends a file in the user's name and gives the reply; a reply that says no is thrown. */
export async function sendFile<Reply extends ApiReply>(
  file: Upload,
  refused: (status: number) => ApiError | undefined = () => undefined,
): Promise<Reply> {
  const token = getToken()
  const headers = token ? { SIGNATURE: token } : undefined
  const response = await upload({ ...file, headers }).catch((error) => {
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
  checkSignIn(reply, token)
  if (!succeeded(reply)) throw new ApiError(400, reply?.msg || REFUSED)
  return reply
}

/** The form in which the service takes pictures and media. */
const inForm = (fields: Record<string, string | number>) => ({
  field: 'upfile',
  fields: { ...fields, name: 'upfile', debug: 0 },
})

/** Uploads a picture; a large one is compressed first. */
export async function upfile(file: Picture, appdir: string, issnap = 0): Promise<UploadedImage> {
  if (isRemote(file.path)) return uploaded(file.path)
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
  return (await sent).image
}

/** Uploads a media file as it is. */
export async function uploader(
  file: { path: string },
  appdir: string,
  starid = 0,
  issnap = 0,
): Promise<UploadedMedia> {
  if (isRemote(file.path)) return { code: 0, media: uploaded(file.path) }
  const url = `${getFileAPIURL()}/upfile/media`
  const form = { url, path: file.path, ...inForm({ starid, issnap, appdir }) }
  return sendFile(form, (status) =>
    status === 200 ? undefined : new ApiError(status, '文件上传失败,可能视频太大哟.'),
  )
}

/** Uploads a picture that is at hand as text: a data address or Base64. */
export async function stream(
  data: string,
  appdir: string,
  issnap = 0,
): Promise<UploadedImage | false> {
  if (isRemote(data)) return uploaded(data)
  const body = { data, appdir, issnap, debug: 0 }
  const reply = await ask<{ image: UploadedImage }>('/upfile/stream', body, { scramble: false })
  if (succeeded(reply)) return reply.image
  showToast(reply?.msg || '目前网络拥堵,数据上传失败.')
  return false
}

/* Pictures of which the phone keeps a copy. */

/** Copies being looked up or downloaded; who wants the same picture waits for the same one. */
const coming = new Map<string, Promise<string>>()

async function copyOf(address: string): Promise<string> {
  const name = md5Str(address)
  const kept = await savedFile(name)
  if (kept) return kept
  return saveDownload(address, name).catch((error) => {
    writeLog(3, error)
    throw 'downloadFile File Error'
  })
}

/** Gives the path of a local copy of a picture, which is downloaded once and kept. */
export function loadImage(address: string): Promise<string> {
  let copy = coming.get(address)
  if (!copy) {
    copy = copyOf(address).finally(() => coming.delete(address))
    coming.set(address, copy)
  }
  return copy
}

/** Drops the copy of a picture, such as one that cannot be shown. */
export async function forgetImage(address: string) {
  const kept = await savedFile(md5Str(address))
  if (kept) await removeFile(kept)
}

export interface CameraTags {
  Make?: string
  Model?: string
  [tag: string]: unknown
}

/** Lets the person pick a picture and reads what its camera wrote into it. */
export async function getImgInfo(): Promise<{ tempFiles: Picture; data: CameraTags | null }> {
  const [picture] = await getImage(1)
  void showLoading('获取图片信息中')
  try {
    const { default: exifr } = await import('exifr')
    const tags = (await exifr.parse(picture!.path)) as CameraTags | undefined
    void hideLoading()
    return { tempFiles: picture!, data: tags?.Make || tags?.Model ? tags : null }
  } catch (error) {
    writeLog(3, error)
    showToast('读写出现异常')
    // The caller waits for a picture that can be read; like a cancelled choice, this one never comes.
    return new Promise(() => {})
  }
}

/* The number of unread chat messages. */

interface ChatStore {
  imSrv: {
    users: { touserid: number; reftype: number; refid: number; unreads: number }[]
    setUserUnread(change: { idx: number; stats: number }): void
  }
  userSrv: { config: { webims: number }; resetWebIMmsgs(count: { webims: number }): void }
}

/** `ostype` 1 brings a packet of the chat service, 3 asks for a new count of all conversations. */
export interface ChatEvent {
  ostype: number
  nums?: number
  msg?: { apcode: number; msg: string }
}

declare module '@/platform/events' {
  interface AppEvents {
    onWebImChat: ChatEvent
  }
}

/** A private message pushed to the user. */
const PRIVATE_MESSAGE = 255

/** Keeps the number of unread chat messages, from a few seconds after the launch on. */
export function webImEvent({ imSrv, userSrv }: ChatStore) {
  function count({ ostype, msg }: ChatEvent) {
    if (ostype === 3) {
      userSrv.resetWebIMmsgs({ webims: imSrv.users.reduce((sum, { unreads }) => sum + unreads, 0) })
    } else if (ostype === 1 && msg?.apcode === PRIVATE_MESSAGE) {
      const { fromid, oreftype, orefid } = parseAttachments<Record<string, number>>(msg.msg)
      if (!fromid) return
      const idx = imSrv.users.findIndex(
        ({ touserid, reftype, refid }) =>
          touserid === fromid && reftype === oreftype && refid === orefid,
      )
      if (idx >= 0) imSrv.setUserUnread({ idx, stats: 1 })
      userSrv.resetWebIMmsgs({ webims: userSrv.config.webims + 1 })
    }
  }
  setTimeout(() => {
    listen(EVENTS.onWebImChat, count)
    emit(EVENTS.onWebImChat, { ostype: 3 })
  }, 5000)
}
