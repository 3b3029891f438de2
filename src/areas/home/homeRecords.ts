import { computed } from 'vue'
import { useConfigSrv } from '@/state/configSrv'

/** Content for the boxes of the home tab that comes directly from the service. */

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

/** A star who was shown on the splash screen, and the day of it. */
export interface SplashStar {
  ads: string
  star: string
  /** Sequence number among all splash stars. */
  periods: number
  stime: number
}

interface Saying {
  stime: number
  text: string
  images?: string[]
  link?: string
  /** Popularity of the topic. */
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
