import { PAID, REFUNDING } from '@/areas/order/orderRecord'
import { records } from '../../core/db'
import { paidSum, type Order } from '../order/orders'
import { toDonation, type Donation, type Gift } from './gifts'
import { sampleDonations } from './sampleDonations'

/**
 * The one table of what fans have given in the name of their stars: through orders of any kind, through the
 * market, and elsewhere, with a proof. Whatever is said about stars, fans and projects is worked out from it.
 */

const kept = records(() => ({
  /** The newest first. */
  table: sampleDonations(),
}))

/**
 * Records what somebody has given in the name of a star: from now on it counts for both. Call it when the
 * money has come, and name the order: it counts with its price, and no more once it is refunded.
 * For a project of the catalogue `giftTo` says to whom it was given, and for what.
 */
export function recordDonation(gift: Gift): Donation {
  const donation = toDonation(gift)
  kept.table.unshift(donation)
  return donation
}

const stands = ({ status }: Order) => status === PAID || status === REFUNDING

/** All that were made or sent in, the newest first, but for those that were refunded. */
export const donations = (wanted: Partial<Donation> = {}): Donation[] =>
  kept.table.filter(
    (donation) =>
      (!donation.orders.length || donation.orders.some(stands)) &&
      Object.entries(wanted).every(([key, value]) => donation[key as keyof Donation] === value),
  )

/** Yuan that a donation brought; none for goods. */
export const amountOf = ({ orders, amount }: Donation): number =>
  orders.length ? paidSum(orders.filter(stands)) : amount
