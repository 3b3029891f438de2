import { VERIFIED, type ProofRow } from '@/areas/charity/donationRecord'
import { PAID, REFUNDING } from '@/areas/order/orderRecord'
import { seconds } from '../../core/clock'
import { nextId, records } from '../../core/db'
import { paidSum, type Order } from '../order/orders'
import { organizationOf, type Project } from './catalogue'
import { sampleDonations } from './sampleDonations'

/**
 * The one table of what fans have given in the name of their stars: through orders of any kind, through the
 * market, and elsewhere, with a proof. Whatever is said about stars, fans and projects is worked out from it.
 */

type Told = 'id' | 'status' | 'gyproject' | 'gyprojects' | 'gyorgs' | 'goods' | 'addtime' | 'ads'

export interface Donation extends Pick<ProofRow, Told> {
  userid: number
  starid: number
  /** The type of charity. */
  gyobject: number
  /** It counts, but nobody learns who gave it. */
  anonymous: boolean
  /** The orders that brought the money; none for what was given elsewhere. */
  orders: readonly Order[]
  /** Yuan that were given elsewhere. */
  amount: number
  /** What it counts, where a campaign has promised other points than usual. */
  points?: number
  desc: string
  thumbs: string[]
}

export type Gift = Partial<Donation> &
  Pick<Donation, 'userid' | 'starid' | 'gyobject' | 'gyprojects' | 'gyorgs' | 'ads'>

/** The part of a gift that a project of ours says. */
export const giftTo = ({ id, title, ads, type, btorgid }: Project) => ({
  ...{ gyobject: type, gyproject: id, gyprojects: title, ads },
  gyorgs: organizationOf(btorgid).title,
})

export const toDonation = (gift: Gift): Donation => ({
  id: nextId('donation', 9001),
  status: VERIFIED,
  gyproject: 0,
  goods: '',
  addtime: seconds(),
  anonymous: false,
  orders: [],
  amount: 0,
  desc: '',
  thumbs: [],
  ...gift,
})

const kept = records(() => ({
  /** The newest first. */
  table: sampleDonations(),
}))

/**
 * Records what somebody has given in the name of a star: from now on it counts for both. Call it when the
 * money has come, and name the order: it counts with its price, and no more once it is refunded.
 *
 *     onOrders(PET_FOOD, {
 *       paid: (order) => recordDonation({
 *         userid: order.userid, starid: order.starid, orders: [order],
 *         gyobject: ANIMALS, gyprojects: '流浪猫口粮', gyorgs: '小爪流浪动物救助', ads: order.items[0]!.ads,
 *       }),
 *     })
 *
 * For a project of the catalogue, `giftTo` says the last four.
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
