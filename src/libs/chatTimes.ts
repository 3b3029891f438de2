import { dateStr, minuteText, momentFormatTime, timeStamp } from '@/libs/core'
import { DAY } from '@/libs/core/dates'

/**
 * Returns the time of a chat message, with the day if it is older than 24 hours. With `brief`, days further back read
 * like "3天前".
 */
export function chatTime(stime: number, brief = false): string {
  const age = timeStamp() - stime
  if (age < DAY) return dateStr(stime, 'h:i')
  if (age > DAY && age < 2 * DAY) return dateStr(stime, '昨天 h:i')
  return brief ? momentFormatTime(stime) : minuteText(stime)
}

/** Whether a message shows its time: only after a pause of more than five minutes. */
export const hasPause = (stime: number, before?: number) =>
  before !== undefined && stime - before > 300
