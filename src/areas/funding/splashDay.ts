import { formatDate, getSymd } from '@/libs/core/dates'

/** Days on the app's splash screen, each told by its number: 20270313. */

/** More supporters than these make the first one win. */
export const NEEDED = 3000

/** Until when people can support a project for a day: `2027-03-12 15:30`. */
export const closingTime = (day: number | string) =>
  `${formatDate(getSymd(1, `${formatDate(day)}T12:00`))} 15:30`
