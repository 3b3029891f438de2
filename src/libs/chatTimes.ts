import { dateStr, minuteText, momentFormatTime, timeStamp } from '@/libs/core'
import { DAY } from '@/libs/core/dates'

/** When something was said: the time, with its day when that is not today; `brief` tells how long ago. */
export function chatTime(stime: number, brief = false): string {
  const age = timeStamp() - stime
  if (age < DAY) return dateStr(stime, 'h:i')
  if (age > DAY && age < 2 * DAY) return dateStr(stime, '昨天 h:i')
  return brief ? momentFormatTime(stime) : minuteText(stime)
}

/** Whether the time stands over a message: after a pause of more than five minutes. */
export const hasPause = (stime: number, before?: number) =>
  before !== undefined && stime - before > 300
