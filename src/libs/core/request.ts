import { appVersion, systemInfo } from '@/platform/device'
import { now } from '@/platform/clock'
import { emit, onEvent } from '@/platform/events'
import { hasTypedAnywhere } from '@/platform/fields'
import { request } from '@/platform/http'
import { openPage, topPage } from '@/platform/pages'
import { decrypt, encrypt } from '../scrambler'
import { ApiError } from './apiError'
import { replaceNextToast, showToast, writeLog } from './messages'
import { normalizeReply } from './normalize'
import { getSAPI } from './servers'
import { beginWrite } from './once'
import { getToken, interruptSignIn, isInterrupted, isLogin, setToken } from './token'

/** Fields of every response from the service. */
export interface ApiReply {
  /** 0 means success. Some codes mean the same for every path, others are specific to one. */
  code: number
  /** Message to show if the code is not 0. */
  msg?: string
  /** An earlier attempt of the same form had succeeded, and this one could not change the result. */
  ismade?: 1
  /** The service had already executed this write, and only repeated its response. */
  isrepeat?: 1
}

/** Response code for a token that is no longer valid. */
const SIGNED_OUT = 99999
/** Response code if the user may not see the requested data, or no longer may. */
export const NO_ACCESS = 30999
export const isSignedOut = (reply?: Partial<ApiReply> | null) => reply?.code === SIGNED_OUT

const { platform } = systemInfo()

/** Paths whose last request got no response. Each failing path is reported only once. */
const failing = new Set<string>()
let telling = false
const isFailurePageOpen = () => topPage.value?.path === 'pages/request-failed'

/**
 * Opens the page that reports a connection failure, above the current page. It opens once, however many requests fail,
 * and not again for failed retries. If the user is already reading it, further failures are not reported.
 */
function showFailure(path: string) {
  const isKnown = failing.has(path)
  failing.add(path)
  if (isKnown || telling || isFailurePageOpen()) return
  telling = true
  const asking = topPage.value
  setTimeout(() => {
    telling = false
    // The user has opened another page. The next failure of this path is reported there.
    if (topPage.value !== asking) failing.delete(path)
    // The app may have been started with the failure page.
    else if (!isFailurePageOpen()) openPage('/pages/request-failed')
  }, 500)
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

/**
 * Signs the user out if the response says that their token has expired, and shows the service's message. After a write,
 * or if the user has typed something, they can sign in again and continue. A late response to an earlier token must not
 * end the new session.
 */
export function checkSignIn(
  reply: Partial<ApiReply> | null | undefined,
  token: string,
  isWrite: boolean,
) {
  if (!isSignedOut(reply) || !token || token !== getToken()) return
  if (isWrite || hasTypedAnywhere()) interruptSignIn()
  setToken(null)
  // Show this message last, so that it replaces others about the same response, such as a failed load.
  setTimeout(() => showToast(reply?.msg || '登录已失效,请重新登录'))
}

interface RequestOptions {
  body?: object
  /** Scrambles the bodies of the request and of the response. */
  scramble?: boolean
  method?: 'GET' | 'POST'
  /** The request changes something; see `CallOptions`. */
  isWrite?: boolean
}

/**
 * Sends every request to the service. `path` is a path of the service, or a full address on another host. Throws if there
 * is no response or if the HTTP status is 400 or higher. The caller has to check the `code` of the response.
 */
export async function httpRequest<Reply = ApiReply>(
  path: string,
  { body = {}, scramble = false, method = 'POST', isWrite = false }: RequestOptions = {},
): Promise<Reply> {
  const outside = path.startsWith('http')
  // Other hosts must not receive the token.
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
  normalizeReply(reply)
  // Some services omit an empty list.
  if (succeeded(reply)) Object.assign(reply, { list: reply.list ?? [] })
  writeLog(3, path, reply)
  checkSignIn(reply, token, isWrite)
  return reply as Reply
}

export interface CallOptions {
  /** Message to show if the response has none. With `false`, no message appears at all. */
  fail?: string | false
  /** `false` for the few paths that use plain JSON. */
  scramble?: boolean
  /**
   * The screen reports a missing response itself, so no page opens over it. After a tap, the message that `call` shows is
   * enough.
   */
  handlesFailure?: boolean
  /** Another code besides 0 that counts as success for this request. */
  acceptedCode?: number
  /**
   * The request changes something. The service executes its retry only once. If the user has to sign in again, the page
   * stays as they left it.
   */
  isWrite?: boolean
  /**
   * State from which the user starts, such as a like or their last bid. Equal content from another state is a new
   * write. From the same state it can only be a retry, which is reported as a normal success.
   */
  from?: unknown
  /** Repeats the request if the user has changed something before its response arrived. See `watchChanges`. */
  latest?: boolean
}

export const BUSY = '目前网络拥堵,请重试哟!'

/** Errors of a load, for a screen that shows them in place of the content. */
interface LoadErrors {
  /** Reason given by the service. */
  refusal?: string
  /** The user may not see the data, so older data has to go, too. A service also refuses requests for other reasons. */
  isClosed?: boolean
  /** The user signed out, and has seen a message about it. The next user must not see another one. */
  isSignedOut?: boolean
}
/** Collects the errors of requests that start now. Without a collector, errors appear as a toast or a page. */
let collector: LoadErrors | undefined

function runWith<Result>(errors: LoadErrors | undefined, step: () => Result): Result {
  const outer = collector
  collector = errors
  try {
    return step()
  } finally {
    collector = outer
  }
}

/** Runs a step of a load with the error handling of the whole load. */
export type Quietly = <Result>(step: () => Result) => Result

/**
 * Loads data for a screen that shows errors in place of the content. No toast and no failure page appears. Returns the
 * result together with the errors. This ends at the first `await` of `load`, which therefore runs later requests in
 * `quietly`:
 *
 *     loadQuietly(async (quietly) => {
 *       const order = await myOrder({ id })
 *       const ticket = await quietly(() => loadTicket(order))
 *     })
 */
export async function loadQuietly<Found>(load: (quietly: Quietly) => Promise<Found>) {
  const errors: LoadErrors = {}
  const quietly: Quietly = (step) => runWith(errors, step)
  const found = await quietly(() => load(quietly))
  return { found, ...errors }
}

/** Returns the `quietly` of the caller, for functions that send several requests. Call it before the first `await`. */
export function errorContext(): Quietly {
  const errors = collector
  return (step) => runWith(errors, step)
}

/** Whether the user with this token has signed out since. */
const hasSignedOut = (token: string) => !!token && token !== getToken()

/** Shown instead of the success message if a write changed nothing because an earlier attempt had succeeded. */
const MADE = '之前已经提交成功，这次的修改没有生效'
const REPEATED = '刚才那次已经成功，没有重复提交'

/**
 * Number of times that loaded data may have become outdated: by a write that succeeded or got no response, by a payment,
 * or by somebody else. In that case the user was refused.
 */
let changes = 0
onEvent('onOrderPaid', () => changes++)
onEvent('onRefused', () => changes++)

async function askOnce<Payload>(
  path: string,
  body: object,
  { scramble = true, handlesFailure = false, isWrite = false, from, fail }: CallOptions,
): Promise<(ApiReply & Payload) | undefined | null> {
  const token = getToken()
  const errors = collector
  const asking = topPage.value
  const attempt = isWrite ? beginWrite(path, { ...body, from }) : undefined
  const sent = { ...attempt?.keys, ...body }
  const gone = () => {
    if (errors) errors.isSignedOut = true
    return null
  }
  try {
    const reply = await httpRequest<ApiReply & Payload>(path, { body: sent, scramble, isWrite })
    attempt?.answered(succeeded(reply))
    failing.delete(path)
    // An expired token is not a refusal: the user signs in again, and the page below stays as it is.
    if (hasSignedOut(token) || (isInterrupted() && isSignedOut(reply))) return gone()
    if (!succeeded(reply) && errors) {
      errors.refusal = reply?.msg
      if (reply?.code === NO_ACCESS) errors.isClosed = true
    }
    if (isWrite && succeeded(reply)) changes++
    if (succeeded(reply)) {
      const isRepeated = attempt?.isRetry && reply.isrepeat && from === undefined && fail !== false
      const notice = reply.ismade ? MADE : isRepeated && REPEATED
      if (notice) replaceNextToast(notice)
    }
    // With `fail: false`, the app sent the write by itself, so the result doesn't concern the current page.
    if (isWrite && fail !== false) {
      if (!succeeded(reply)) emit('onRefused')
      // The user may have navigated back before the response arrived, and then sees stale data.
      else if (topPage.value !== asking) emit('onOvertaken')
    }
    return reply
  } catch (error) {
    writeLog(3, error)
    if (isWrite) changes++
    if (!errors && fail !== false && !handlesFailure) showFailure(path)
    return hasSignedOut(token) ? gone() : undefined
  }
}

/** Maximum number of repeated requests per load. Otherwise, a user who writes all the time would never get the data. */
const MOST_REPEATS = 3

/**
 * Returns a function that tells whether loaded data may have become outdated since the last call. The response to a
 * request from before that may lack the change, so the caller sends the request again.
 */
export function watchChanges() {
  let before = changes
  let repeats = 0
  return (): boolean => {
    if (before === changes || repeats === MOST_REPEATS) return false
    before = changes
    repeats++
    return true
  }
}

/**
 * Sends a request and returns the response, whatever its code. Returns `undefined` if there was no response, and `null`
 * if the user has signed out since: the next user must not see the response.
 */
export async function ask<Payload = unknown>(
  path: string,
  body: object = {},
  options: CallOptions = {},
): ReturnType<typeof askOnce<Payload>> {
  const inContext = errorContext()
  const isOutdated = watchChanges()
  for (;;) {
    const reply = await inContext(() => askOnce<Payload>(path, body, options))
    if (!options.latest || !succeeded(reply) || !isOutdated()) return reply
  }
}

export const succeeded = <Reply extends ApiReply>(
  reply?: Reply | null | void,
): reply is Reply & { code: 0 } => reply?.code === 0

/**
 * Shows why a request failed, unless the screen shows it in place of the content. A user who was signed out has already
 * seen a message.
 */
export function showRefusal(reply?: ApiReply | null, fail: string | false = BUSY) {
  if (!collector && fail !== false && reply !== null) showToast(reply?.msg || fail)
}

/**
 * Sends a request and returns the response if it succeeded. Otherwise shows the service's message, or the caller's, and
 * returns nothing.
 */
export async function call<Payload = unknown>(
  path: string,
  body: object = {},
  options: CallOptions = {},
): Promise<(ApiReply & Payload) | undefined> {
  const inContext = errorContext()
  const reply = await ask<Payload>(path, body, options)
  const { acceptedCode = 0 } = options
  if (succeeded(reply) || reply?.code === acceptedCode) return reply
  inContext(() => showRefusal(reply, options.fail))
  return undefined
}

/**
 * Sends a write and returns the response if it succeeded. Otherwise shows the reason. If the user was signed out, it
 * opens the sign-in page.
 */
export async function submit<Payload = unknown>(
  path: string,
  body: object = {},
  options: CallOptions = {},
): Promise<(ApiReply & Payload) | undefined> {
  const token = getToken()
  const reply = await call<Payload>(path, body, { ...options, handlesFailure: true, isWrite: true })
  if (!reply && hasSignedOut(token) && !isInterrupted()) isLogin()
  return reply
}

/** Sends a write like `submit`, and returns whether it succeeded. */
export const write = async (...args: Parameters<typeof submit>): Promise<boolean> =>
  !!(await submit(...args))
