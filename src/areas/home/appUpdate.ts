import { DAY } from '@/libs/core'
import type { VersionItem } from '@/libs/versions'
import { appVersion } from '@/platform/device'

/** An entry of the version history. */
export interface Release {
  stime: number
  vercode: string
  /** Release notes as HTML. */
  remark: string
}

/** The version whose popup the user closed, and the time in milliseconds. */
export interface ClosedUpdate {
  vercode?: string
  time?: number
}

declare module '@/platform/storage' {
  interface Stored {
    tlApNearVer: VersionItem['vercode']
    /** Time at which the user last closed the update popup. */
    onApNearVerSTime: number
  }
}

/** Whether a version is newer than this app. A version without a number counts as newer. */
export function isNewer(item?: VersionItem): item is VersionItem {
  return !!item && (!item.version || item.version > appVersion.code)
}

/** The user must install this version before using the app. */
export const isForced = ({ isupdate }: VersionItem) => isupdate === 1

/**
 * Whether to offer a version. Forced versions are always offered. Others are offered until the user closes the popup,
 * and again if the app is started a day later.
 */
export function offersUpdate(item: VersionItem, started: number, closed: ClosedUpdate): boolean {
  if (!isNewer(item)) return false
  if (isForced(item)) return true
  return (
    String(closed.vercode) !== String(item.vercode) || started - (closed.time ?? 0) >= DAY * 1000
  )
}
