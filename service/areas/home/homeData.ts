import type { SplashStar } from '@/areas/home/homeRecords'
import type { HomeData } from '@/state/configSrv'
import { area } from '../../core/area'
import type { UserRecord } from '../../core/db'

/** What stands on the home page: each area hands in its own part. */

type Part = (user?: UserRecord) => HomeData

const parts: Part[] = []

/**
 * Hands in what the home page shows somebody of an area, read anew for each reply. Records that several
 * areas fill (`hiddenModule`, `boxIcon`, `starConfig`) are put together.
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

/** The days on which the app starts with a star because a station has won them, also those to come. */
export const splashDays = { won: (): (Omit<SplashStar, 'periods'> & { lads: string })[] => [] }
