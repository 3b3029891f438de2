import { computed } from 'vue'
import { useConfigSrv } from '@/state/configSrv'

/** What the service puts into the boxes of the home tab by itself. */

export interface StarEvent {
  title: string
  ads: string
  link?: string
  remark?: string
  addtime: number
}

export interface StarVideo {
  id?: number
  title: string
  src: string
  ads: string
  star: string
  avatar?: string
  addtime?: number
}

/** A star with whom the app has started, on a day of theirs. */
export interface SplashStar {
  ads: string
  star: string
  /** Counts all of them. */
  periods: number
  stime: number
}

interface Saying {
  stime: number
  text: string
  images?: string[]
  link?: string
  /** How much it is talked about. */
  score?: number
}

interface StarConfig {
  starEvents?: StarEvent[]
  bedtimeChat?: Saying
  morningSaid?: Saying
  starVideo?: StarVideo
  starFans?: StarVideo
}

export function useStarConfig() {
  const configSrv = useConfigSrv()
  return computed(() => (configSrv.indexdatas?.starConfig ?? {}) as StarConfig)
}
