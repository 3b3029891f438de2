import { curDate, dateStr } from '@/libs/core'
import { now } from '@/platform/clock'

/** The range of days that a ledger is looked at for, each as `2025-06-15`. */
export type Range = [from: string, to: string]

const MONTH = 30 * 24 * 3600_000

export const lastDays = (): Range => [dateStr(now() - MONTH), curDate()]

/** The range as the service takes it. */
export const daysIn = ([from, to]: Range) => ({
  symd: from.replaceAll('-', ''),
  eymd: to.replaceAll('-', ''),
})
