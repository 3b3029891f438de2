import { appVersion, systemInfo } from '@/platform/device'
import { now } from '@/platform/clock'
import { emit } from '@/platform/events'
import { hasTyped } from '@/platform/fields'
import { request } from '@/platform/http'
import { openPage, topPage } from '@/platform/pages'
import { decrypt, encrypt } from '../scrambler'
import { ApiError } from './apiError'
import { showInstead, showToast, writeLog } from './messages'
import { normalize } from './normalize'
import { getSAPI } from './servers'
import { beginWrite } from './once'
import { getToken, interruptSignIn, isInterrupted, isLogin, setToken } from './token'

/** What every call of the service answers. */
export interface ApiReply {
  /** 0 is success; some codes mean the same in every call, others are of one call. */
  code: number
  /** The text to show when the code is not 0. */
  msg?: string
  /** An earlier try of the same form has succeeded after all, and this one could not change it. */
  ismade?: 1
  /** The service had executed this write before, and has only repeated its response. */
  isrepeat?: 1
}

/** The sign-in has ended. */
const SIGNED_OUT = 99999
const isSignedOut = (reply?: Partial<ApiReply> | null) => Number(reply?.code) === SIGNED_OUT

const { platform } = systemInfo()

/** The paths that did not answer the last time. Of each the person is told once. */
const failing = new Set<string>()
let telling = false
const isTold = () => topPage.value?.path === 'pages/request-failed'

/**
 * Tells the person that the service cannot be reached: once, however many requests fail, and whatever is
 * tried again in vain. The page in front stays as it is under it. Who reads it already, and tries again at once,
 * does not read it a second time for what had failed before.
 */
function showFailure(path: string) {
  const isKnown = failing.has(path)
  failing.add(path)
  if (isKnown || telling || isTold()) return
  telling = true
  const asking = topPage.value
  setTimeout(() => {
    telling = false
    // Who has gone on meanwhile is told when something fails there.
    if (topPage.value !== asking) failing.delete(path)
    // The app may have started there.
    else if (!isTold()) openPage('/pages/request-failed')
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
 * Signs out when a reply says that the sign-in has ended, and tells it in the words of the service. After a write,
 * or over something half typed, the user can sign in again and go on.
 * A late answer to an earlier token must not end the sign-in that came after it.
 */
export function checkSignIn(
  reply: Partial<ApiReply> | null | undefined,
  token: string,
  isWrite: boolean,
) {
  if (!isSignedOut(reply) || !token || token !== getToken()) return
  const words = reply?.msg || '登录已失效,请重新登录'
  if (isWrite || hasTyped()) return interruptSignIn(words)
  setToken(null)
  // They stand in the place of whatever else is said at this moment, such as that something did not load.
  setTimeout(() => showToast(words))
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
  isWrite = false,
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
  normalize(reply)
  writeLog(3, path, reply)
  checkSignIn(reply, token, isWrite)
  return reply as Reply
}

export interface CallOptions {
  /** Shown when the reply gives no text of its own; `false` shows nothing at all. */
  fail?: string | false
  /** A few paths of the service speak plain JSON. */
  scramble?: boolean
  /** The screen tells by itself when no answer came: a payment, the chat. */
  handlesFailure?: boolean
  /** A code besides 0 that is an answer to this call, and no refusal. */
  answer?: number
  /**
   * It changes something. Sent again because no answer came, it counts once; and who has to sign in again
   * for it finds the page as they left it.
   */
  isWrite?: boolean
  /**
   * The state from which the user starts, such as a like or their last bid. Equal content from another state is a
   * new write. From the same state it can only be a retry, which is reported as a normal success.
   */
  from?: unknown
}

export const BUSY = '目前网络拥堵,请重试哟!'

/** Why the requests of a load failed, for a screen that shows it in the place of the content. */
interface LoadErrors {
  /** The reason that the service gave. */
  refusal?: string
  /** The user signed out, and has seen a message about it. The next user must not see another one. */
  isGone?: boolean
}
/** Collects the errors of requests that start now. Without it they are shown as a toast or a page. */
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

/**
 * Loads something for a screen that shows a failure in the place of the content. No toast and no failure page appears.
 * Returns the result together with the errors.
 */
export async function loadQuietly<Found>(load: () => Promise<Found>) {
  const errors: LoadErrors = {}
  const found = await runWith(errors, load)
  return { found, ...errors }
}

/**
 * For a load with several requests. After the first `await`, the caller's error handling no longer applies. Get the
 * context before, and run the other requests in it:
 *
 *     const inContext = errorContext()
 *     const order = await myOrder({ id })
 *     const ticket = await inContext(() => loadTicket(order))
 */
export function errorContext() {
  const errors = collector
  return <Result>(step: () => Result) => runWith(errors, step)
}

/** Whether the user who had this token has gone since. */
const hasGone = (token: string) => !!token && token !== getToken()

/** Shown instead of the success message of a write that changed nothing, because an earlier try had succeeded. */
const MADE = '之前已经提交成功，这次的修改没有生效'
const REPEATED = '刚才那次已经成功，没有重复提交'

/** How many writes have been made. */
let made = 0

/** How many have met no answer, and may have been made all the same. */
let lost = 0
export const lostWrites = () => lost

/**
 * Sends and gives whatever the service answered; `undefined` when no answer came, and `null` when the user who
 * asked has gone: the next one must not find it.
 */
export async function ask<Payload = unknown>(
  path: string,
  body: object = {},
  { scramble = true, handlesFailure = false, isWrite = false, from, fail }: CallOptions = {},
): Promise<(ApiReply & Payload) | undefined | null> {
  const token = getToken()
  const errors = collector
  const asking = topPage.value
  const attempt = isWrite ? beginWrite(path, { ...body, from }) : undefined
  const sent = { ...attempt?.keys, ...body }
  const gone = () => {
    if (errors) errors.isGone = true
    return null
  }
  try {
    const reply = await httpRequest<ApiReply & Payload>(path, sent, scramble, 'POST', isWrite)
    attempt?.answered(succeeded(reply))
    failing.delete(path)
    // Under the sign-in page nothing is refused for good: what is open there stays.
    if (hasGone(token) || (isInterrupted() && isSignedOut(reply))) return gone()
    if (!succeeded(reply) && errors) errors.refusal = reply?.msg
    if (isWrite && succeeded(reply)) made++
    if (succeeded(reply)) {
      const isRepeated = attempt?.isRetry && reply.isrepeat && from === undefined && fail !== false
      const notice = reply.ismade ? MADE : isRepeated && REPEATED
      if (notice) showInstead(notice)
    }
    // What the app does by itself says nothing about the page.
    if (isWrite && fail !== false) {
      if (!succeeded(reply)) emit('onRefused')
      // Who has gone back before the answer came has found there how it was before.
      else if (topPage.value !== asking) emit('onOvertaken')
    }
    return reply
  } catch (error) {
    writeLog(3, error)
    if (isWrite) lost++
    if (!handlesFailure && !errors && fail !== false) showFailure(path)
    return hasGone(token) ? gone() : undefined
  }
}

/**
 * Like `ask`, for what the app keeps and changes by itself after a write: an answer that was on its way when
 * one was made may not know of it, and is asked for again.
 */
export async function askLatest<Payload = unknown>(
  ...args: Parameters<typeof ask>
): ReturnType<typeof ask<Payload>> {
  const inContext = errorContext()
  const before = made
  const reply = await ask<Payload>(...args)
  return succeeded(reply) && before !== made ? inContext(() => askLatest<Payload>(...args)) : reply
}

export const succeeded = <Reply extends ApiReply>(
  reply?: Reply | null | void,
): reply is Reply & { code: 0 } => !!reply && Number(reply.code) === 0

/** Shows why a call did not succeed, unless a screen says it in its place. Who has gone knows it already. */
export function showRefusal(reply?: ApiReply | null, fail: string | false = BUSY) {
  if (!collector && fail !== false && reply !== null) showToast(reply?.msg || fail)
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
  const inContext = errorContext()
  const reply = await ask<Payload>(path, body, options)
  if (succeeded(reply) || (reply && Number(reply.code) === options.answer)) return reply
  inContext(() => showRefusal(reply, options.fail))
  return undefined
}

/**
 * A write, which gives something back: the reply when it was made. Else it shows why not; when the sign-in
 * has ended, it leads to a new one.
 */
export async function submit<Payload = unknown>(
  path: string,
  body: object = {},
  options: CallOptions = {},
): Promise<(ApiReply & Payload) | undefined> {
  const token = getToken()
  const reply = await call<Payload>(path, body, { ...options, handlesFailure: true, isWrite: true })
  if (!reply && hasGone(token) && !isInterrupted()) isLogin()
  return reply
}

/** A write that answers yes or no, sent like one of `submit`: gives whether it was made. */
export const write = async (...args: Parameters<typeof submit>): Promise<boolean> =>
  !!(await submit(...args))
