import { APIPATH } from './config'
import { call } from './core'

/** Service calls behind the account forms. Each shows by itself why it did not succeed. */

/** A captcha that was read right; it sends one SMS code. */
export interface CaptchaPass {
  vcode: string
  ssid: string
}

declare module '@/platform/events' {
  interface AppEvents {
    /** An image captcha has been passed. */
    cbCaptcha: CaptchaPass
  }
}

/** The SMS code that a form sends along: what was typed, and the id of the message it came with. */
export interface TypedCode {
  smsid: number | string
  scode: string
}

/** Sends an SMS code and gives the id of the message. */
export async function sendCode(
  body: CaptchaPass & { mobile: string; sendtpl: string },
): Promise<number | false> {
  const reply = await call<{ smsid: number }>(APIPATH.safe_sendcode, body)
  return reply?.smsid ?? false
}

export async function checkCode(body: TypedCode): Promise<boolean> {
  return !!(await call(APIPATH.safe_checkcode, body))
}
