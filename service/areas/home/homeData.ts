import type { SplashStar } from '@/areas/home/homeRecords'
import type { HomeData } from '@/state/configSrv'
import { area } from '../../core/area'
import type { UserRecord } from '../../core/db'

/** Content of the home page. Each area registers its own part. */

type Part = (user?: UserRecord) => HomeData

const parts: Part[] = []

/**
 * Registers a part of the home page. It is computed again for each response. Records that several areas fill
 * (`hiddenModule`, `boxIcon`, `starConfig`) are merged.
 */
export const addToHome = (part: Part) => void parts.push(part)

const isRecord = (value: unknown) =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

function homeData(user?: UserRecord): HomeData {
  const home: Record<string, unknown> = {}
  for (const [key, value] of parts.flatMap((part) => Object.entries(part(user)))) {
    home[key] = isRecord(value) ? { ...(home[key] as object), ...(value as object) } : value
  }
  return home
}

area({ '/indexv2/configv4': ({ user }) => ({ datas: homeData(user) }) })

/** Days on which the splash screen shows a star because a station has won them. Includes future days. */
export const splashDays = { won: (): (Omit<SplashStar, 'periods'> & { lads: string })[] => [] }
