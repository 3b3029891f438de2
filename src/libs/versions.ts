import { appVersion, systemInfo } from '@/platform/device'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { APIPATH, Storage } from './config'
import { ask, sleep, succeeded, writeLog } from './core'
import { initPush } from './push'

/** App version that the service offers. */
export interface VersionItem {
  /** Version code. */
  version?: number
  /** Version name that users see. */
  vercode?: string
  /** 1 if the update is required. */
  isupdate?: number
  /** Release notes. */
  memo?: string
  /** Address of an installation package or a web page. */
  url?: string
}

declare module '@/platform/storage' {
  interface Stored {
    tlCliPushID: string
    tlApVersion: VersionItem
    tlSPVersion: VersionItem
  }
}

/** Seconds to wait for the push service. */
const PUSH_TIMEOUT = 5

/** Returns the client id for push messages, or an empty text if the phone has no push service. */
async function pushClient(): Promise<string> {
  try {
    return await Promise.race([initPush(), sleep(PUSH_TIMEOUT).then(() => '')])
  } catch (error) {
    writeLog(3, error)
    return ''
  }
}

/** Reports the app's start to the service, and stores the version that it offers. */
export async function bootStrap(): Promise<VersionItem | null> {
  const { platform, imei, uuid, vendor, model, screenWidth, screenHeight, system } = systemInfo()
  const id = imei || uuid
  const device = `${vendor}/${model}`
  const pushid = await pushClient()
  removeStorage(Storage.onApVersion)
  setStorage(Storage.onCliPushID, pushid)
  const report = {
    appCode: 'zelvo',
    ostype: platform.toLowerCase() === 'android' ? 0 : 1,
    pushid,
    device,
    devices: {
      device,
      screen: `${screenWidth}*${screenHeight}`,
      system,
      clientid: id,
      platform,
    },
    plform: platform,
    version: appVersion.code,
    vercode: appVersion.name,
    uniqueid: id,
  }
  const reply = await ask<{ vitem: VersionItem; nver?: VersionItem }>(
    APIPATH.tools_bootStrap,
    report,
    // Users don't need this request, so its failure must not open a page.
    { handlesFailure: true },
  )
  if (!succeeded(reply)) return null
  setStorage(Storage.onApVersion, reply.vitem)
  if (reply.nver?.url) setStorage(Storage.apApVersion, reply.nver)
  // The report has succeeded even if the service offers no version.
  return reply.vitem ?? {}
}

export const apVersion = () => getStorage(Storage.onApVersion)

/** Returns the version to offer to users: one that has a download address. */
export function gpVersion(): VersionItem | undefined {
  const current = apVersion()
  return current?.url ? current : getStorage(Storage.apApVersion)
}

export const pushID = () => getStorage(Storage.onCliPushID) ?? ''
