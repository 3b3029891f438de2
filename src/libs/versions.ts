import { appVersion, systemInfo } from '@/platform/device'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { APIPATH, Storage } from './config'
import { ask, sleep, succeeded, writeLog } from './core'
import { initPush } from './push'

/** A version of the app that the service offers. */
export interface VersionItem {
  /** Its version code. */
  version?: number
  /** Its name for people. */
  vercode?: string
  /** 1 when nobody may go on without it. */
  isupdate?: number
  /** What is new in it. */
  memo?: string
  /** An installation package, or a page. */
  url?: string
  [field: string]: unknown
}

declare module '@/platform/storage' {
  interface Stored {
    tlCliPushID: string
    tlApVersion: VersionItem
    tlSPVersion: VersionItem
  }
}

/** Seconds after which a push service that says nothing is given up. */
const PUSH_TIMEOUT = 5

/** The id under which push messages reach this phone; empty when it has no push service. */
async function pushClient(): Promise<string> {
  try {
    return await Promise.race([initPush(), sleep(PUSH_TIMEOUT).then(() => '')])
  } catch (error) {
    writeLog(3, error)
    return ''
  }
}

/** Reports the start of the app and keeps what the service says of newer versions. */
export async function bootStrap(): Promise<VersionItem | null> {
  const { platform, imei, uuid, vendor, model, screenWidth, screenHeight, system } = systemInfo()
  const id = imei || uuid
  const device = `${vendor}/${model}`
  const pushid = await pushClient()
  removeStorage(Storage.onApVersion)
  setStorage(Storage.onCliPushID, pushid)
  const reply = await ask<{ vitem: VersionItem; nver?: VersionItem }>(APIPATH.tools_bootStrap, {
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
  })
  if (!succeeded(reply)) return null
  setStorage(Storage.onApVersion, reply.vitem)
  if (reply.nver?.url) setStorage(Storage.apApVersion, reply.nver)
  // Where no version is offered, the report has arrived all the same.
  return reply.vitem ?? {}
}

export const apVersion = () => getStorage(Storage.onApVersion)

/** The version to point people to: the one that can be fetched. */
export function gpVersion(): VersionItem | undefined {
  const current = apVersion()
  return current?.url ? current : getStorage(Storage.apApVersion)
}

export const pushID = () => getStorage(Storage.onCliPushID) ?? ''
