import { APIPATH } from '@/libs/config'
import {
  BUSY,
  call,
  getDeviceInfo,
  isInterrupted,
  setToken,
  showToast,
  signOut,
  submit,
  writeLog,
} from '@/libs/core'
import { pushID } from '@/libs/versions'
import { whileLoading } from '@/platform/notice'
import { authorize, oauthProviders, type MiniProfile, type OutsidePlatform } from '@/platform/oauth'
import { currentPageNavigation, topPage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import { plainAccount, type TypedCode } from './accountService'

/** Requests that sign in. Each shows its own error message. */

const LOGIN = 'pages/signin/login'

/**
 * Closes the sign-in page, unless the user has already left it. After an interrupted sign-in, the page covers the text
 * of the previous user until the app knows who has signed in.
 */
export async function closeSignin() {
  const isKnown = !isInterrupted() || (await useUserSrv().loadUser({ handlesFailure: true }))
  if (!isKnown) return showToast(BUSY)
  if (topPage.value?.path === LOGIN) void currentPageNavigation().leave(0)
}

/** Signs in with a phone number or email address, and closes the sign-in page. */
export async function accountSignin(typed: string, loginpw: string): Promise<false | void> {
  const account = plainAccount(typed)
  const body = { account, pushid: pushID(), loginpw, device: getDeviceInfo() }
  const reply = await call<{ token: string }>(APIPATH.signin_phone, body, { handlesFailure: true })
  if (!reply) return false
  setToken(reply.token)
  await closeSignin()
}

/**
 * Signs in with an account of an outside platform. If `boundUserid` is given, links that account to the signed-in user,
 * unless it already belongs to somebody else.
 */
export async function appSignin(
  platform: string,
  openid: string,
  token: string,
  unionid: string,
  expire: number,
  boundUserid?: number,
): Promise<boolean> {
  const body = {
    platform,
    openid,
    pushid: pushID(),
    token,
    device: getDeviceInfo(),
    unionid,
    expire,
  }
  const fail = '登录系统异常,请稍后再试.'
  const reply = await call<{ userid: number; token?: string }>(APIPATH.signin_remote, body, {
    fail,
    handlesFailure: true,
  })
  if (!reply) return false
  if (boundUserid && boundUserid !== reply.userid) {
    showToast('该账号已存在,不允许重复绑定.')
    return false
  }
  if (!reply.token) {
    showToast(fail)
    return false
  }
  setToken(reply.token)
  return true
}

/**
 * Opens the sign-in of an outside platform, then signs in to this app with the result or links it to the given user.
 * Shows no message if the outside sign-in fails or is cancelled.
 */
export async function outsideSignin(
  platform: OutsidePlatform,
  boundUserid?: number,
): Promise<boolean> {
  const providers = await oauthProviders().catch(() => undefined)
  if (!providers?.includes(platform)) {
    showToast(providers ? `当前平台不支持${platform}登录哟` : '第三方授权登录异常')
    return false
  }
  const result = await authorize(platform).catch((error) => writeLog(3, error))
  if (!result) return false
  writeLog(3, 'outside sign-in', platform)
  const openid = result.openid ?? result.uid ?? ''
  const { unionid = openid, access_token, expires_time } = result
  return whileLoading('数据加载中...', () =>
    appSignin(platform, openid, access_token, unionid, expires_time, boundUserid),
  )
}

/** Signs in from the mini program. */
export async function miniappSignin(body: {
  /** One-time code of the mini-program platform. */
  code: string
  formid: 0
  iv?: string
  encrypted?: string
  user: MiniProfile['userInfo']
}): Promise<boolean> {
  const reply = await call<{ token: string }>(APIPATH.signin_wxminiapp, body, {
    handlesFailure: true,
  })
  if (!reply) return false
  setToken(reply.token)
  return true
}

/** Deletes the signed-in user's account. */
export async function unRegister(code?: TypedCode): Promise<boolean> {
  const body = code ?? { smsid: '', scode: '' }
  const reply = await submit(APIPATH.user_unregister, body, { from: 'account' })
  if (!reply) return false
  signOut()
  return true
}
