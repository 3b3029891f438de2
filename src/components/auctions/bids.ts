import { addMoney, timesMoney } from '@/libs/core/money'

/** What somebody has to know for the next bid in an auction. */
export interface BidTerms {
  /** Yuan that the next payment must exceed. */
  amount: number
  /** What they have paid so far; missing before their first bid. */
  paiedAmount?: number
}

interface Auction {
  /** The start price, which the first bid pays as well. */
  start: number
  /** By so much a bid is raised at least. */
  step: number
}

/** What somebody pays who raises so many steps, and what all their bids come to then. */
export function bidOf(steps: number, { start, step }: Auction, { paiedAmount = 0 }: BidTerms) {
  const amount = addMoney(timesMoney(step, steps), paiedAmount ? 0 : start)
  return { amount, total: addMoney(amount, paiedAmount) }
}

/** The places of amounts that come highest first; equal ones share a place. */
export function placesOf(amounts: readonly number[]): number[] {
  return amounts.map((amount) => amounts.indexOf(amount) + 1)
}
