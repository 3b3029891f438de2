import { emit } from '@/platform/events'
import { showText } from '@/platform/notice'

let hasNotice = false

/** Shows a toast for two seconds. It replaces any other toast and the loading indicator. */
export function showToast(text: string, mask = false) {
  if (!hasNotice) void showText(text, { mask })
}

/** Shows a text instead of the success message that the caller shows for the same response. */
export function replaceNextToast(text: string) {
  hasNotice = true
  setTimeout(() => {
    hasNotice = false
    showToast(text)
  })
}

/**
 * Shows why the user can't do something, according to the data of this page. Then reloads the page, because the data
 * may be stale: the user may have got the permission or the money since.
 */
export function showObstacle(text: string) {
  showToast(text)
  emit('onRefused')
}

/** Levels: 0 and 1 are errors, 2 warnings, 3 information. The production build logs nothing. */
const LOGLEVEL = import.meta.env.MODE === 'development' ? 2 : -1

/** Fields that are never logged: credentials, contact data and payment accounts. */
const SECRET =
  /^(.*token|signature|scode|smscode|encrypted|openid|unionid|.*(pw|pwd|password)|answers?|vkey|cryptcode|charge|account|mobile|phone|tel|email|alipay|aliname|bankname|bankno|data)$/i

/** Fields of an ID card. A record that has one of them is not logged at all. */
const IDENTITY = /^(s?idno(str)?|cardnum|ocrtext|realname)$/i

const isIdentity = (part: unknown) =>
  typeof part === 'object' && !!part && Object.keys(part).some((key) => IDENTITY.test(key))

export function printable(value: unknown): unknown {
  if (value instanceof Error || typeof value !== 'object') return value
  return JSON.stringify(value, (key, part: unknown) =>
    // In a response, `code` is a number. As a text, it is a one-time sign-in code.
    SECRET.test(key) || isIdentity(part) || (key === 'code' && typeof part === 'string')
      ? '***'
      : part,
  )
}

export function writeLog(level: number, ...values: unknown[]) {
  if (level > LOGLEVEL) return
  const print = level === 3 ? console.info : level === 2 ? console.warn : console.error
  print(...values.map(printable))
}
