import { randomInt } from 'node:crypto'
import { dateStr } from '@/libs/core/dates'

/** The number of a new order. Whoever has it may ask who the buyer is, so that it can't be guessed. */
export const orderNumber = (stime: number) =>
  `${dateStr(stime, 'Ymd')}${randomInt(10 ** 11, 10 ** 12)}`
