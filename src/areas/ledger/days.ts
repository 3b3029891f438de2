import { dayInChina, formatDate } from '@/libs/core'

/** The range of days that a ledger is looked at for, each as `2025-06-15`. */
export type Range = [from: string, to: string]

export const lastDays = (): Range => [formatDate(dayInChina(-30)), formatDate(dayInChina())]

/** The range as the service takes it. */
export const daysIn = ([from, to]: Range) => ({
  symd: from.replaceAll('-', ''),
  eymd: to.replaceAll('-', ''),
})
