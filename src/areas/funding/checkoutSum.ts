import { timesMoney, toCents, type Amount } from '@/libs/core/money'
import { isSplash, type Project } from './projectRecord'

/** Costs that a checkout adds to the price. The local service uses the same functions. */

/** Returns the postage of a project's goods. */
export function postageOf(
  { isaddress, postage, remtepostage }: Pick<Project, 'isaddress' | 'postage' | 'remtepostage'>,
  isRemote: boolean,
): number {
  if (!isaddress) return 0
  return (isRemote ? remtepostage : postage) || 0
}

/** Lower surcharges (in cents) are not worth charging. */
const LEAST = 10

/** Returns the price of the guarantee; 0 if the project offers none. */
export function guaranteeOf(
  { saferatio, reserve }: Pick<Project, 'saferatio' | 'reserve'>,
  price: Amount,
): number {
  const surcharge = timesMoney(price, saferatio || 0)
  return isSplash({ reserve }) || toCents(surcharge) < LEAST ? 0 : surcharge
}
