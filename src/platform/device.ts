import { randomId } from './ids'
import { getStorage, setStorage } from './storage'

export interface SystemInfo {
  /** `android`, `ios`, or `web` on a desktop. */
  platform: string
  /** Name and version of the operating system. */
  system: string
  vendor: string
  model: string
  /** Hardware id. Browsers don't provide one. */
  imei: string
  /** Id of this installation. */
  uuid: string
  screenWidth: number
  screenHeight: number
}

export const appVersion = { name: '3.7.2', code: 372 } as const

/** Returns the origin from which the app was opened. */
export function appOrigin(): string {
  return location.origin
}

function platformName(agent: string): string {
  if (/android/i.test(agent)) return 'android'
  if (/iphone|ipad|ipod/i.test(agent)) return 'ios'
  return 'web'
}

/** Returns the id of this installation. Browsers have no hardware id, so a random one is created once. */
function installationId(): string {
  const key = '_UUID_'
  let id = getStorage(key)
  if (!id) {
    id = randomId()
    setStorage(key, id)
  }
  return id
}

export function systemInfo(): SystemInfo {
  const agent = navigator.userAgent
  const system = /\(([^)]*)\)/.exec(agent)?.[1] ?? ''
  return {
    platform: platformName(agent),
    system:
      /Android [\d.]+|OS [\d_]+|Windows NT [\d.]+|Mac OS X [\d_]+|Linux/.exec(system)?.[0] ?? '',
    vendor: navigator.vendor || 'browser',
    model: /;\s*([^;]+?)(?: Build\/[^;]*)?$/.exec(system)?.[1] ?? '',
    imei: '',
    uuid: installationId(),
    screenWidth: screen.width,
    screenHeight: screen.height,
  }
}

/** Returns whether the user has asked the browser to load as little as possible. Safari and Firefox don't tell. */
export function savesData(): boolean {
  const { connection } = navigator as { connection?: { saveData?: boolean } }
  return !!connection?.saveData
}

/** Reports whenever the phone goes online or offline. */
export function watchNetwork(changed: (connected: boolean) => void) {
  addEventListener('online', () => changed(true))
  addEventListener('offline', () => changed(false))
}

export function isConnected(): boolean {
  return navigator.onLine
}
