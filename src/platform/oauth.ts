import { outsideAccount, phoneOffers, simulate } from './simulator'

/** Sign-in with an account that the person has elsewhere. */
export type OutsidePlatform = 'apple' | 'weixin' | 'qq' | 'sinaweibo'

/** What an outside platform answers to a sign-in. */
export interface AuthResult {
  /** The platform's id of the user; some platforms name it `uid`. */
  openid?: string
  uid?: string
  /** The same user's id across the apps of one maker, where the platform has such a thing. */
  unionid?: string
  access_token: string
  /** When the access token ends, in seconds. */
  expires_time: number
}

const NAMES: Record<OutsidePlatform, string> = {
  apple: '通过 Apple 登录',
  weixin: '微信登录',
  qq: 'QQ登录',
  sinaweibo: '微博登录',
}

/** The outside platforms on this phone, by name. */
export function oauthProviders(): Promise<string[]> {
  return phoneOffers('oauth')
}

const ASKED = 'Zelvo 申请获得你的昵称和头像'

/** Signs in on an outside platform. Fails when that fails, and when the person thinks better of it. */
export async function authorize(platform: OutsidePlatform): Promise<AuthResult> {
  const outcome = await simulate({ title: NAMES[platform], text: ASKED })
  if (outcome !== 'done') throw new Error(`sign-in ${outcome}`)
  return outsideAccount<AuthResult>(platform)
}

/* The mini-program build runs inside WeChat, which asks for the profile and gives a login code. */

/** The public profile with the person's consent; without it there is no `userInfo`. */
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

/** A code that proves the person's WeChat account to the service, once. */
export async function miniLoginCode(): Promise<string> {
  if (!(await oauthProviders()).includes('weixin')) throw new Error('no mini-program platform')
  return (await outsideAccount<AuthResult>('weixin')).access_token
}
