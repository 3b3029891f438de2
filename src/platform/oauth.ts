import { outsideAccount, providersOf, simulate } from './simulator'

/** Platforms whose accounts can sign in to the app. */
export type OutsidePlatform = 'apple' | 'weixin' | 'qq' | 'sinaweibo'

/** Response of an external platform to a sign-in. */
export interface AuthResult {
  /** The user's id on the platform. Some platforms name it `uid`. */
  openid?: string
  uid?: string
  /** The user's id across all apps of one developer, if the platform has one. */
  unionid?: string
  access_token: string
  /** Time at which the access token expires, in seconds. */
  expires_time: number
}

const NAMES: Record<OutsidePlatform, string> = {
  apple: '通过 Apple 登录',
  weixin: '微信登录',
  qq: 'QQ登录',
  sinaweibo: '微博登录',
}

/** Returns the names of the external platforms on this phone. */
export function oauthProviders(): Promise<string[]> {
  return providersOf('oauth')
}

const ASKED = 'Zelvo 申请获得你的昵称和头像'

/** Signs in on an external platform. Throws if this fails or if the user cancels. */
export async function authorize(platform: OutsidePlatform): Promise<AuthResult> {
  const outcome = await simulate({ title: NAMES[platform], text: ASKED })
  if (outcome !== 'done') throw new Error(`sign-in ${outcome}`)
  return outsideAccount<AuthResult>(platform)
}

/* The mini-program build runs inside WeChat, which provides the user's profile and a login code. */

/** Public profile. It has `userInfo` only if the user has agreed. */
export interface MiniProfile {
  userInfo?: { nickName: string; avatarUrl: string }
  iv?: string
  encryptedData?: string
}

export async function miniProfile(): Promise<MiniProfile> {
  const outcome = await simulate({ title: NAMES.weixin, text: ASKED })
  if (outcome !== 'done') return {}
  return { userInfo: { nickName: '微信用户', avatarUrl: '' }, iv: '', encryptedData: '' }
}

/** Returns a one-time code that proves the user's WeChat account to the service. */
export async function miniLoginCode(): Promise<string> {
  if (!(await oauthProviders()).includes('weixin')) throw new Error('no mini-program platform')
  return (await outsideAccount<AuthResult>('weixin')).access_token
}
