import { dateStr, timeStamp } from '@/libs/core'

const DAY = 86400

/** When something was said: the time, with its day when that is not today. */
export function chatTime(stime: number): string {
  const age = timeStamp() - stime
  if (age < DAY) return dateStr(stime, 'h:i')
  return dateStr(stime, age > DAY && age < 2 * DAY ? '昨天 h:i' : 'Y-m-d h:i')
}

/** Whether the time stands over a message: after a pause of more than five minutes. */
export const hasPause = (stime: number, before?: number) =>
  before !== undefined && stime - before > 300
