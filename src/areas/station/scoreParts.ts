import type { StationScore } from '@/areas/funding/consoleRecord'
import type { useConfigSrv } from '@/state/configSrv'

type Level = ReturnType<typeof useConfigSrv>['level']

/** Returns the parts of a station's score, by their index in the configuration. */
export function scoreParts(score: StationScore, { site = [], smax = [] }: Level) {
  const part = (number: number, grade: string, points: number) => ({
    name: site[number] ?? '',
    grade,
    score: points,
    most: smax[number] ?? 0,
  })
  return {
    1: part(1, score.olevel, score.oscore),
    2: part(2, score.ulevel, score.uscore),
    3: part(3, score.tlevel, score.tscore),
  }
}

/** Returns the parts in their order around the radar chart. */
export function radarParts(score: StationScore, level: Level) {
  const parts = scoreParts(score, level)
  return [parts[1], parts[3], parts[2]]
}
