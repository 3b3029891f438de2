import { Storage } from '@/libs/config'
import { now } from '@/platform/clock'
import { getStorage, setStorage } from '@/platform/storage'

/**
 * Record that the user has passed an SMS check since they signed in. The service keeps its own record and decides. The
 * app uses this one only to avoid unnecessary checks. The code itself is not stored, because it works only once.
 */
interface SmsPass {
  /** Placeholder that shows that a check was passed. */
  scode: string
  /** Time of the check, in seconds. */
  etime: number
}

declare module '@/platform/storage' {
  interface Stored {
    dzScode: SmsPass
  }
}

export function keepSmsPass() {
  const pass: SmsPass = { scode: 'checked', etime: now() / 1000 }
  setStorage(Storage.onScode, pass)
}

/** Whether the user has passed a check, optionally within the given number of seconds. */
export function hasSmsPass(within = Infinity): boolean {
  const pass = getStorage(Storage.onScode)
  return !!pass?.scode && now() / 1000 - pass.etime < within
}
