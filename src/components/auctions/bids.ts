import { addMoney, timesMoney } from '@/libs/core/money'

/** Terms of the user's next bid in an auction. */
export interface BidTerms {
  /** Minimum for the next payment. A payment in yuan must exceed it, one in coins may equal it. */
  amount: number
  /** Total that the user has paid so far. Missing before their first bid. */
  paiedAmount?: number
}

interface Auction {
  /** Start price. The first bid includes it. */
  start: number
  /** Smallest raise. */
  step: number
}

/** Returns the payment for a raise by a number of steps, and the total of all the user's bids after it. */
export function bidOf(steps: number, { start, step }: Auction, { paiedAmount }: BidTerms) {
  const amount = addMoney(timesMoney(step, steps), paiedAmount ? 0 : start)
  return { amount, total: addMoney(amount, paiedAmount || 0) }
}

/** Returns the ranks of amounts that are sorted from high to low. Equal amounts share a rank. */
export function placesOf(amounts: readonly number[]): number[] {
  return amounts.map((amount) => amounts.indexOf(amount) + 1)
}
