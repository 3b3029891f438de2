import { showText } from '@/platform/notice'

/** Shows a text for two seconds, in the place of any other and of the loading sign. */
export function showToast(text: string, icon = 'none', mask = false) {
  void showText(text, { icon, mask })
}

/** 0 and 1 are errors, 2 warnings, 3 information. At -1 nothing is printed. */
const LOGLEVEL: number = -1

/** Never printed, at whatever level: what signs a person in, and who they are. */
const SECRET =
  /^(token|signature|scode|smscode|encrypted|openid|unionid|pwd|passwd|.*password.*|answers?|vkey|charge|s?idno(str)?|cardnum|ocrtext|realname|mobile|phone|email|alipay|aliname|bankname|bankno|data)$/i

function printable(value: unknown): unknown {
  if (value instanceof Error || typeof value !== 'object') return value
  return JSON.stringify(value, (key, part: unknown) =>
    // The code of a reply is a number; as text it is one that somebody signs in with.
    SECRET.test(key) || (key === 'code' && typeof part === 'string') ? '***' : part,
  )
}

export function writeLog(level: number, ...values: unknown[]) {
  if (level > LOGLEVEL) return
  const print = level === 3 ? console.info : level === 2 ? console.warn : console.error
  print(...values.map(printable))
}
