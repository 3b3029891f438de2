import { emit } from '@/platform/events'
import { showText } from '@/platform/notice'

let hasNotice = false

/** Shows a text for two seconds, in the place of any other and of the loading sign. */
export function showToast(text: string, icon = 'none', mask = false) {
  if (!hasNotice) void showText(text, { icon, mask })
}

/** Shows a text about a response instead of the success message with which the caller reacts to it. */
export function showInstead(text: string) {
  hasNotice = true
  setTimeout(() => {
    hasNotice = false
    showToast(text)
  })
}

/**
 * Says what stands against something, as far as the page in front knows. It looks again: a right may have been
 * given since, or money come in.
 */
export function showObstacle(text: string) {
  showToast(text)
  emit('onRefused')
}

/** 0 and 1 are errors, 2 warnings, 3 information. The built app prints nothing. */
const LOGLEVEL = import.meta.env.MODE === 'development' ? 2 : -1

/** Never printed, at whatever level: what signs a person in, and how to reach and to pay them. */
const SECRET =
  /^(.*token|signature|scode|smscode|encrypted|openid|unionid|.*(pw|pwd|password)|answers?|vkey|cryptcode|charge|account|mobile|phone|tel|email|alipay|aliname|bankname|bankno|data)$/i

/** A record with one of these is an ID card: nothing of it is printed. */
const IDENTITY = /^(s?idno(str)?|cardnum|ocrtext|realname)$/i

const isIdentity = (part: unknown) =>
  typeof part === 'object' && !!part && Object.keys(part).some((key) => IDENTITY.test(key))

export function printable(value: unknown): unknown {
  if (value instanceof Error || typeof value !== 'object') return value
  return JSON.stringify(value, (key, part: unknown) =>
    // The code of a reply is a number; as text it is one that somebody signs in with.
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
