/*
 * Lists the fields of the daily task calls, of which `awards` returns `coins`.
 */
import type { Calls } from '.'

export const daily = {
  '/starv2/daily/awards': ['taskid', 'coins'],
  '/starv2/daily/adtask': ['', ''],
  '/starv2/daily/hptask': ['taskid', ''],
} satisfies Calls
