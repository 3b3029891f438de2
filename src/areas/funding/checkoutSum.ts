import { timesMoney, toCents, type Amount } from '@/libs/core/money'
import type { Project } from './projectRecord'

/** What a checkout adds to the price. The service reckons with the same functions. */

/** What it costs to send the goods of a project to a province. */
export function postageOf(
  { isaddress, postage, remtepostage }: Pick<Project, 'isaddress' | 'postage' | 'remtepostage'>,
  isRemote: boolean,
): number {
  if (!Number(isaddress)) return 0
  return Number(isRemote ? remtepostage : postage) || 0
}

/** From here on a surcharge is worth asking for, in cents. */
const LEAST = 10

/** What the guarantee costs; 0 where none is offered. */
export function guaranteeOf(
  { saferatio, reserve }: Pick<Project, 'saferatio' | 'reserve'>,
  price: Amount,
): number {
  const surcharge = timesMoney(price, Number(saferatio) || 0)
  return Number(reserve) || toCents(surcharge) < LEAST ? 0 : surcharge
}
