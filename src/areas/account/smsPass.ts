import { Storage } from '@/libs/config'
import { now } from '@/platform/clock'
import { getStorage, setStorage } from '@/platform/storage'

/**
 * That the user has passed an SMS check since they signed in. The service knows it, too, and decides; the
 * app keeps it to know whom it need not ask. The code itself is used up and kept nowhere.
 */
interface SmsPass {
  /** A mark; it only says that there was a code. */
  scode: string
  /** When, in seconds. */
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

/** Whether there was a check, within the last seconds when they are given. */
export function hasSmsPass(within = Infinity): boolean {
  const pass = getStorage(Storage.onScode)
  return !!pass?.scode && now() / 1000 - pass.etime < within
}
