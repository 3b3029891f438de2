import { APIPATH } from '@/libs/config'
import {
  ask,
  call,
  getDeviceInfo,
  isLogin,
  setToken,
  showRefusal,
  showToast,
  submit,
  succeeded,
  write,
  type ApiReply,
} from '@/libs/core'
import { systemInfo } from '@/platform/device'
import { emit } from '@/platform/events'
import { plainNumber } from '@/platform/fields'
import {
  checkFace,
  recognizeCard,
  type CardFields,
  type FaceFields,
  type CardSide,
  type PluginResult,
  type StartData,
} from '@/platform/identity'

/** Requests of the account forms. Each shows its own error message. */

/** A solved captcha. It is valid for one SMS code. */
export interface CaptchaPass {
  vcode: string
  ssid: string
}

/** An SMS code as typed, and the id of the message that contained it. */
export interface TypedCode {
  smsid: number
  scode: string
}

/** Normalises a typed account name for the service. Removes dashes from phone numbers, but not from email addresses. */
export function plainAccount(typed: string): string {
  const number = plainNumber(typed)
  return /^\+?\d+$/.test(number) ? number : typed.replace(/\s/g, '')
}

/** Returns the SMS code in a typed text, which may be the whole message with further numbers. */
export function smsCodeIn(typed: string): string {
  const numbers = typed.normalize('NFKC').match(/\d+/g) ?? []
  return numbers.find(({ length }) => length === 4 || length === 5) ?? numbers.join('').slice(0, 5)
}

/** Answers to security questions, by question key. */
export type Answers = Record<string, string>

declare module '@/platform/events' {
  interface AppEvents {
    /** The service has stored a new real-name record. */
    _BIZTOKEN_: void
  }
}

/**
 * Sends an SMS code and returns the id of the message. A code that arrives is useless without this id, and a new one
 * can only be requested a minute later. So the request is repeated once when no response arrives. Returns undefined if
 * there is still none, and false after a refusal.
 */
export async function sendCode(
  body: CaptchaPass & { mobile: string; sendtpl: string },
): Promise<number | false | undefined> {
  // A captcha is valid for one code.
  const options = { handlesFailure: true, isWrite: true, from: body.ssid }
  const send = () => ask<{ smsid: number }>(APIPATH.safe_sendcode, body, options)
  let reply = await send()
  if (reply === undefined) reply = await send()
  if (succeeded(reply)) return reply.smsid
  showRefusal(reply)
  return reply === undefined ? undefined : false
}

export const checkCode = (body: TypedCode) => write(APIPATH.safe_checkcode, body)

/*
 * Checks whether an account or nickname exists. The caller evaluates the response, which is missing without a network.
 */

export type ExistsReply = (ApiReply & { exists?: unknown }) | null | undefined

// Failures of these checks are not reported: the service checks again when the form is submitted.
export const accountExists = (data: string): Promise<ExistsReply> =>
  ask(APIPATH.exists_account, { data }, { handlesFailure: true })
export const nickExists = (data: string): Promise<ExistsReply> =>
  ask(APIPATH.exists_nickname, { data }, { handlesFailure: true })

export const setPhone = (body: TypedCode & { mobile: string; loginpw: string }) =>
  write(APIPATH.user_bindphone, body)

export const setEmail = (body: { email: string; loginpw: string }) =>
  write(APIPATH.user_bindemail, body)

export const setAlipay = (body: TypedCode & { alipay: string; aliname: string }) =>
  write(APIPATH.user_alipay, body)

const answers = { fail: '目前网络拥堵,请重试' }

export const setAnswer = (body: { answer: Answers }) => write(APIPATH.user_setanswer, body, answers)

/** Sets a new password after checking the answers to the security questions. */
export const answerResetpwd = (body: { account: string; loginpw: string; answer: Answers }) =>
  write(APIPATH.user_answerpwd, body, answers)

/** Sets a new password after checking an SMS code. */
export const resetPwd = (body: TypedCode & { mobile: string; loginpw: string; email: string }) =>
  write(APIPATH.user_resetpwd, body)

export const updatePwd = (
  body: TypedCode & { mobile: string; ologinpw: string; loginpw: string },
) => write(APIPATH.user_updatepwd, body)

export interface Registration extends TypedCode, CaptchaPass {
  nickname: string
  mobile: string
  loginpw: string
}

/** Creates an account and signs in with it. */
export async function userRegister(body: Registration): Promise<boolean> {
  const device = getDeviceInfo()
  const account = { ...body, device }
  const reply = await submit<{ token: string }>(APIPATH.user_register, account, {
    from: 'no account',
  })
  if (!reply) return false
  setToken(reply.token)
  return true
}

/* Real-name verification: the phone scans the ID card and the face, the service decides. */

const NO_START = '目前网络拥堵,未能开启实名认证,请重试.'
const start = { fail: NO_START, handlesFailure: true }

/** Passes the result of a plug-in to the callback, or shows why the scan failed. */
function taken<Fields>(
  result: PluginResult<Fields>,
  success: string,
  unknown: string,
  callback: (result: PluginResult<Fields>) => void,
) {
  if (result.scene === success) callback(result)
  else showToast(result.res.desc || unknown)
}

/**
 * Starts to scan one side of the ID card, unless the user has cancelled meanwhile. The callback gets the result of a
 * successful scan.
 */
export async function doFaceVerify(
  side: CardSide,
  body: { sid: number },
  callback: (side: CardSide, result: PluginResult<CardFields>) => void,
  isWanted = () => true,
): Promise<boolean | void> {
  if (!isLogin()) return
  const reply = await call<{ datas: StartData }>(APIPATH.tcface_startocr, body, start)
  if (!reply || !isWanted()) return false
  const config = { SDKType: side }
  void recognizeCard({ ...reply.datas, config }).then((result) =>
    taken(result, 'recognize_callback_success', '身份证识别出现未知错误.', (read) =>
      callback(side, read),
    ),
  )
  return true
}

const FACE_SETTINGS = {
  showSuccessPage: true,
  showFailurePage: true,
  recordVideo: true,
  playVoice: true,
  detectCloseEyes: true,
  theme: '1',
}

/**
 * Starts the face check, unless the user has cancelled meanwhile. The callback gets the result of a successful check.
 */
export async function doFaceVerifyCheck(
  body: { name: string; idno: string },
  callback: (step: 3, result: PluginResult<FaceFields>) => void,
  isWanted = () => true,
): Promise<boolean | void> {
  if (!isLogin()) return
  const reply = await call<{ datas: StartData }>(APIPATH.tcface_startcheck, body, start)
  if (!reply || !isWanted()) return false
  const ofPhone =
    systemInfo().platform === 'ios'
      ? { windowLevel: '1', manualCookie: true }
      : { isEnableLog: false }
  const sdkConfig = { ...FACE_SETTINGS, ...ofPhone }
  void checkFace({ ...reply.datas, sdkConfig }).then((result) =>
    taken(result, 'wb_face_callback_verify_result', '人脸核身业务出现未知错误.', (read) =>
      callback(3, read),
    ),
  )
  return true
}

/** Collected data about a person. The service accepts it or passes it on for a manual review. */
export interface Verification {
  name: string
  idno: string
  /** Stored paths of the pictures: both sides of the ID card, and the face. */
  front: string
  verso: string
  myself: string
  similarity: string
  ocrText: Record<string, string | undefined>
}

export async function faceCheckNotify(body: Verification): Promise<boolean> {
  const device = getDeviceInfo()
  const reply = await submit<{ status?: number }>(
    APIPATH.tcface_result,
    { ...body, device },
    { fail: NO_START },
  )
  if (!reply) return false
  emit('_BIZTOKEN_')
  const passed = reply.status === 1
  showToast(passed ? '实名认证通过验证.' : '由于识别匹配度较低,已经转入人工审核.')
  return true
}
