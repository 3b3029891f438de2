import { randomInt } from 'node:crypto'
import sharp from 'sharp'
import { CHECKED_CODE, smsTemplates, type CodePurpose } from '@/areas/account/smsTemplates'
import { area, refuse, text, type Body, type Call } from '../../core/area'
import { now } from '../../core/clock'
import { records, type UserRecord } from '../../core/db'
import { addDesk } from '../../core/operator'

/** Captchas and SMS codes. An SMS code is only sent after a correct captcha. */

/** A text that the user has to repeat. It expires, allows few attempts, and is valid only once. */
interface Secret {
  text: string
  until: number
  tries: number
}

interface Code extends Secret {
  mobile: string
  template: string
}

const LIFETIME = 10 * 60_000
const TRIES = 5
/** Minimum time (ms) between two codes to the same number. */
const WAIT = 59_000

const kept = records(() => ({
  captchas: new Map<string, Secret>(),
  codes: new Map<string, Code>(),
  /** Time of the last code by phone number. */
  sent: new Map<string, number>(),
  /** Time of the last successful SMS check by sign-in token. */
  checks: new Map<string, number>(),
}))

const secret = (text: string): Secret => ({ text, until: now() + LIFETIME, tries: TRIES })

/** Returns the secret with this id if the given text is correct. Doesn't use it up. */
function check<Kind extends Secret>(
  secrets: Map<string, Kind>,
  id: string,
  given: string,
  { gone, wrong }: { gone: string; wrong: string },
): Kind {
  const found = secrets.get(id)
  if (!found || found.until < now()) refuse(gone)
  if (found.text === given.toUpperCase()) return found
  if (--found.tries === 0) secrets.delete(id)
  refuse(wrong)
}

/* Captchas: four letters, drawn as pen strokes. None of the letters looks like another. */

const STROKES: Record<string, string> = {
  A: 'M0 6 2 0l2 6M1 4h2',
  E: 'M4 0H0v6h4M0 3h3',
  F: 'M4 0H0v6M0 3h3',
  H: 'M0 0v6M4 0v6M0 3h4',
  K: 'M0 0v6M4 0 0 3l4 3',
  M: 'M0 6V0l2 3 2-3v6',
  N: 'M0 6V0l4 6V0',
  T: 'M0 0h4M2 0v6',
  X: 'M0 0l4 6M4 0 0 6',
  Y: 'M0 0l2 3 2-3M2 3v3',
  4: 'M3 6V0L0 4h4',
  7: 'M0 0h4L1 6',
}
const LETTERS = Object.keys(STROKES)

function draw(letters: string): Promise<Buffer> {
  const strokes = [...letters].map((letter, index) => {
    const place = `translate(${34 + index * 56} ${14 + randomInt(14)})`
    return `<path d="${STROKES[letter]}" transform="${place} rotate(${randomInt(30) - 15} 16 24) scale(8)"/>`
  })
  const lines = [1, 2, 3].map(() => `M0 ${randomInt(90)}Q130 ${randomInt(90)} 260 ${randomInt(90)}`)
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="520" height="180" viewBox="0 0 260 90" fill="none">
    <path fill="#fff5c7" d="M0 0h260v90H0z"/>
    <path d="${lines.join('')}" stroke="#e3c04a" stroke-width="2"/>
    <g stroke="#4d4036" stroke-width=".8" stroke-linecap="round" stroke-linejoin="round">${strokes.join('')}</g>
  </svg>`
  return sharp(Buffer.from(svg)).png().toBuffer()
}

const CAPTCHA = { gone: '图片验证码已失效,请刷新图片.', wrong: '验证码输入错误.' }
const requireCaptcha = ({ ssid, vcode }: Body) =>
  check(kept.captchas, text(ssid), text(vcode), CAPTCHA)

/** Checks the captcha of a request (`ssid`, `vcode`) and uses it up, or refuses the request. */
export function takeCaptcha(body: Body) {
  requireCaptcha(body)
  kept.captchas.delete(text(body.ssid))
}

/* SMS codes. */

/** Returns a phone number without the prefix of mainland China, so that both notations are equal. */
export const phoneNumber = (value: unknown) => text(value).replace(/^\+?86(?=1\d{10}$)/, '')

/**
 * Checks the SMS code of a form (`smsid`, `scode`) and uses it up, or refuses the request. The code must have been sent
 * for this purpose, and to the given number or user.
 */
export function takeCode(
  { smsid, scode }: Body,
  purpose: CodePurpose,
  owner: UserRecord | string,
): void {
  const mobile = typeof owner === 'string' ? phoneNumber(owner) : owner.phone
  if (!Number(smsid)) refuse('请先获取短信验证码')
  const code = check(kept.codes, text(smsid), text(scode), {
    gone: '短信验证码已失效,请重新获取',
    wrong: '短信验证码错误',
  })
  if (!mobile || code.mobile !== mobile || code.template !== smsTemplates[purpose]) {
    refuse('短信验证码错误')
  }
  kept.codes.delete(text(smsid))
}

/** Time (ms) for which an SMS check stays valid in the same session. */
const CHECKED = 60 * 60_000

/**
 * Requires an SMS check of the user: a code in this request, or a check in the same session within the last hour. In
 * the second case `smsid` is 0 and the code is a fixed one. That code isn't secret, because the service relies on its
 * own record.
 */
export function requireSmsCheck({ body, me, token }: Call) {
  if (Number(body.smsid)) {
    takeCode(body, 'verify', me)
    kept.checks.set(token, now())
  } else if (
    text(body.scode) !== CHECKED_CODE ||
    now() - (kept.checks.get(token) ?? -Infinity) >= CHECKED
  ) {
    refuse('请获取短信验证码')
  }
}

area({
  '/captcha/image': async ({ body }) => {
    kept.captchas.delete(text(body.ssid))
    const letters = Array.from({ length: 4 }, () => LETTERS[randomInt(LETTERS.length)]).join('')
    const ssid = crypto.randomUUID()
    kept.captchas.set(ssid, secret(letters))
    return { ssid, captcha: (await draw(letters)).toString('base64') }
  },

  '/captcha/check': ({ body }) => void requireCaptcha(body),

  '/user/safe/sendcode': ({ body }) => {
    const mobile = phoneNumber(body.mobile)
    const template = text(body.sendtpl)
    if (!/^\+?\d{7,15}$/.test(mobile)) refuse('输入手机号码格式错误')
    if (!Object.values(smsTemplates).includes(template)) refuse('短信模板不存在')
    const wait = WAIT - (now() - (kept.sent.get(mobile) ?? -Infinity))
    if (wait > 0) refuse(`获取验证码太频繁,请${Math.ceil(wait / 1000)}秒后再试`)
    takeCaptcha(body)
    kept.sent.set(mobile, now())
    // A new code replaces the previous one.
    for (const [id, code] of kept.codes) {
      if (code.mobile === mobile && code.template === template) kept.codes.delete(id)
    }
    const smsid = randomInt(2 ** 31, 2 ** 47)
    const digits = String(randomInt(100_000)).padStart(5, '0')
    kept.codes.set(String(smsid), { ...secret(digits), mobile, template })
    return { smsid }
  },

  '/user/safe/checkcode': ({ body, me, token }) => {
    takeCode(body, 'verify', me)
    kept.checks.set(token, now())
  },
})

addDesk('codes', {
  title: '已发短信验证码',
  rows: () => [...kept.codes].map(([id, { mobile, text }]) => ({ id, text: `${mobile}: ${text}` })),
  actions: {},
})
addDesk('captchas', {
  title: '图片验证码',
  rows: () => [...kept.captchas].map(([id, { text }]) => ({ id, text })),
  actions: {},
})
