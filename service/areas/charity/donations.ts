import { isStillPaid } from '@/areas/order/orderRecord'
import { records } from '../../core/db'
import { paidSum } from '../order/orders'
import { toDonation, type Donation, type Gift } from './gifts'
import { sampleDonations } from './sampleDonations'

/**
 * All donations that fans have made in the name of their stars: through orders, through the market, and elsewhere with
 * a proof. The figures of stars, fans and projects are derived from them.
 */

const kept = records(() => ({
  /** The newest first. */
  table: sampleDonations(),
}))

/**
 * Records a donation in the name of a star. Call it after the payment, and pass the order: the donation counts with the
 * price of the order until it is refunded. For projects of the catalogue, `giftTo` returns the fields about the
 * project.
 */
export function recordDonation(gift: Gift): Donation {
  const donation = toDonation(gift)
  kept.table.unshift(donation)
  return donation
}

/** Returns the donations, the newest first, without the refunded ones. */
export const donations = (wanted: Partial<Donation> = {}): Donation[] =>
  kept.table.filter(
    (donation) =>
      (!donation.orders.length || donation.orders.some(isStillPaid)) &&
      Object.entries(wanted).every(([key, value]) => donation[key as keyof Donation] === value),
  )

/** Returns the amount in yuan, or 0 for donated goods. */
export const amountOf = ({ orders, amount }: Donation): number =>
  orders.length ? paidSum(orders.filter(isStillPaid)) : amount
