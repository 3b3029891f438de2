import { createHash } from 'node:crypto'
import type { AuthResult } from '@/platform/oauth'
import { seconds } from '../../core/clock'
import { art, records, type OutsideAccount } from '../../core/db'
import { operator } from '../../core/operator'

/** The outside platforms. Each phone has its own account there. */

const NAMES: Record<string, string> = {
  weixin: '微信',
  qq: 'QQ',
  sinaweibo: '微博',
  apple: 'Apple',
}

export const platformName = (platform: string) => NAMES[platform] ?? platform

const kept = records(() => ({
  /** Outside accounts by access token or one-time code. */
  grants: new Map<string, OutsideAccount>(),
}))

/** Confirms the outside account of a phone, as the platform would. */
export function grant(platform: string, phone: string): AuthResult {
  const openid = createHash('sha256').update(`${platform}/${phone}`).digest('hex').slice(0, 28)
  const access_token = crypto.randomUUID()
  const nickname = `${platformName(platform)}用户${openid.slice(0, 4)}`
  kept.grants.set(access_token, { platform, openid, nickname, avatar: art('sparkles') })
  const proof = { access_token, expires_time: seconds() + 7200 }
  // Each platform has its own fields for the user id.
  if (platform === 'sinaweibo') return { uid: openid, ...proof }
  return platform === 'weixin' ? { openid, unionid: `u-${openid}`, ...proof } : { openid, ...proof }
}

operator.post('/phone/oauth/:platform', ({ req, json }) =>
  json(grant(req.param('platform'), req.query('phone') ?? '')),
)

/** Returns the account that belongs to an access token. */
export const provenAccount = (token: string) => kept.grants.get(token)

/** Returns the account that belongs to a one-time code, and uses the code up. */
export function takeGrant(code: string): OutsideAccount | undefined {
  const account = kept.grants.get(code)
  kept.grants.delete(code)
  return account
}
