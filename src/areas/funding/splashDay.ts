import { formatDate, getSymd } from '@/libs/core/dates'

/** Days on the app's splash screen, written as numbers such as 20270313. */

/** The leader wins only with more supporters than this. */
export const NEEDED = 3000

/** Returns the deadline for supporting a project for a day, in China's time zone: `2027-03-12 15:30`. */
export const closingTime = (day: number | string) =>
  `${formatDate(getSymd(1, `${formatDate(day)}T12:00`))} 15:30`
