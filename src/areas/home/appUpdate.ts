import { DAY } from '@/libs/core'
import type { VersionItem } from '@/libs/versions'
import { appVersion } from '@/platform/device'

/** A version in the log. */
export interface Release {
  stime: number
  vercode: string
  /** What is new, as HTML. */
  remark: string
}

/** When the person closed the popup of a version. */
export interface ClosedUpdate {
  vercode?: string
  time?: number
}

declare module '@/platform/storage' {
  interface Stored {
    tlApNearVer: VersionItem['vercode']
    /** When the popup of a version was closed last. */
    onApNearVerSTime: number
  }
}

/** Whether a version is newer than this app. One without a number counts as newer. */
export function isNewer(item?: VersionItem): item is VersionItem {
  return !!item && (!item.version || Number(item.version) > appVersion.code)
}

/** The person cannot go on without it. */
export const isForced = ({ isupdate }: VersionItem) => Number(isupdate) === 1

/**
 * Whether a version is offered: a forced one always, any other until it is closed, and again a day
 * later in another run of the app.
 */
export function offersUpdate(item: VersionItem, started: number, closed: ClosedUpdate): boolean {
  if (!isNewer(item)) return false
  if (isForced(item)) return true
  return (
    String(closed.vercode) !== String(item.vercode) || started - (closed.time ?? 0) >= DAY * 1000
  )
}
