import { dayInChina, formatDate } from '@/libs/core'

/** Date range of a ledger view. Dates are written as `2025-06-15`. */
export type Range = [from: string, to: string]

export const lastDays = (): Range => [formatDate(dayInChina(-30)), formatDate(dayInChina())]

/** Returns the range in the format of the service. */
export const daysIn = ([from, to]: Range) => ({
  symd: from.replaceAll('-', ''),
  eymd: to.replaceAll('-', ''),
})
