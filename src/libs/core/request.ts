import { appVersion, systemInfo } from '@/platform/device'
import { now } from '@/platform/clock'
import { request } from '@/platform/http'
import { openPage } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { decrypt, encrypt } from '../scrambler'
import { ApiError } from './apiError'
import { showToast, writeLog } from './messages'
import { getSAPI } from './servers'
import { getToken, isLogin, setToken } from './token'

/** What every call of the service answers. */
export interface ApiReply {
  /** 0 is success; some codes mean the same in every call, others are of one call. */
  code: number
  /** The text to show when the code is not 0. */
  msg?: string
}

/** The sign-in has ended. */
const SIGNED_OUT = 99999

const { platform } = systemInfo()

/** Set from the first failed request until the request-failed page closes. */
declare module '@/platform/storage' {
  interface Stored {
    /** The request-failed page is open. */
    requestFailed: true
  }
}

export const FAILED = 'requestFailed'

/**
 * Tells the person that the service cannot be reached: once, however many requests fail. The page in front
 * stays as it is under it.
 */
function showFailure() {
  if (getStorage(FAILED)) return
  setStorage(FAILED, true)
  setTimeout(() => openPage('/pages/request-failed'), 500)
}

async function send(url: string, method: string, body: string, token: string) {
  const headers = token ? { SIGNATURE: token } : undefined
  const { status, text } = await request({ url, method, body, headers })
  if (status >= 400) throw new ApiError(status, '请求服务接口异常.')
  return text
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/** A record that is gone may leave a gap in its list. It is closed here, so that no screen meets one. */
function closeGaps(value: unknown) {
  if (!value || typeof value !== 'object') return
  if (
    Array.isArray(value) &&
    value.includes(null) &&
    value.every((row) => typeof row === 'object')
  ) {
    value.splice(0, value.length, ...value.filter(Boolean))
  }
  Object.values(value).forEach(closeGaps)
}

/**
 * Signs out when a reply says that the sign-in has ended. A late answer to an earlier token must not end
 * the sign-in that came after it.
 */
export function checkSignIn(reply: Partial<ApiReply> | null | undefined, token: string) {
  if (Number(reply?.code) === SIGNED_OUT && token && token === getToken()) setToken(null)
}

/**
 * The one road to the service. `path` is a path of the service, or a full address of another host.
 * With `scramble` the bodies go and come in the scrambled form. A transport failure and an HTTP
 * status of 400 and more throw; any `code` of the reply is the caller's to judge.
 */
export async function httpRequest<Reply = ApiReply>(
  path: string,
  body: object = {},
  scramble = false,
  method = 'POST',
): Promise<Reply> {
  const outside = path.startsWith('http')
  // The token is for the service alone.
  const token = outside ? '' : getToken()
  const fields = {
    ...body,
    ...(scramble && { requestTime: now() }),
    _version_: appVersion.code,
    pf: 'app',
    __os: platform,
  }
  writeLog(3, path, fields)
  const text = JSON.stringify(fields)
  const url = outside ? path : getSAPI() + path
  const answer = await send(url, method, scramble ? encrypt(text) : text, token).catch((error) => {
    writeLog(1, path, error)
    throw error
  })
  const reply = scramble && answer ? JSON.parse(decrypt(answer) || 'null') : parse(answer)
  closeGaps(reply)
  writeLog(3, path, reply)
  checkSignIn(reply, token)
  return reply as Reply
}

export interface CallOptions {
  /** Shown when the reply gives no text of its own; `false` shows nothing at all. */
  fail?: string | false
  /** A few paths of the service speak plain JSON. */
  scramble?: boolean
  /** The screen tells by itself when no answer came: a payment, the chat. */
  told?: boolean
}

export const BUSY = '目前网络拥堵,请重试哟!'

/** Whether the user who had this token has gone since. */
const hasGone = (token: string) => !!token && token !== getToken()

/**
 * Sends and gives whatever the service answered; nothing when no answer came, or only when the user who
 * asked has gone: the next one must not find it.
 */
export async function ask<Payload = unknown>(
  path: string,
  body: object = {},
  { scramble = true, told = false }: CallOptions = {},
): Promise<(ApiReply & Payload) | undefined> {
  const token = getToken()
  try {
    const reply = await httpRequest<ApiReply & Payload>(path, body, scramble)
    return hasGone(token) ? undefined : reply
  } catch (error) {
    writeLog(3, path, error)
    if (!told) showFailure()
    return undefined
  }
}

export const succeeded = <Reply extends ApiReply>(
  reply?: Reply | null | void,
): reply is Reply & { code: 0 } => !!reply && Number(reply.code) === 0

/** Shows why a call did not succeed. */
export function showRefusal(reply?: ApiReply | null, fail: string | false = BUSY) {
  if (fail !== false) showToast(reply?.msg || fail)
}

/**
 * Sends and gives the reply when it succeeded. Else it shows the reply's text, or the caller's, and
 * gives nothing.
 */
export async function call<Payload = unknown>(
  path: string,
  body: object = {},
  options: CallOptions = {},
): Promise<(ApiReply & Payload) | undefined> {
  const token = getToken()
  const reply = await ask<Payload>(path, body, options)
  if (succeeded(reply)) return reply
  if (!hasGone(token)) showRefusal(reply, options.fail)
  return undefined
}

/**
 * A write that answers yes or no: gives whether it was made, and shows why not. When the sign-in has ended
 * meanwhile, it leads to a new one.
 */
export async function write(
  path: string,
  body: object = {},
  options: CallOptions = {},
): Promise<boolean> {
  const token = getToken()
  if (await call(path, body, options)) return true
  if (hasGone(token)) isLogin()
  return false
}
