import { randomInt } from 'node:crypto'
import { dateStr } from '@/libs/core/dates'

/** Returns the number of a new order. It must not be guessable, because it is enough to look up the buyer. */
export const orderNumber = (stime: number) =>
  `${dateStr(stime, 'Ymd')}${randomInt(10 ** 11, 10 ** 12)}`
