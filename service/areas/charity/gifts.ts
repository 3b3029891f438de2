import { VERIFIED, type ProofRow } from '@/areas/charity/donationRecord'
import { seconds } from '../../core/clock'
import { nextId } from '../../core/db'
import type { Order } from '../order/orders'
import { organizationOf, type Project } from './catalogue'

/** The record of a donation in the name of a star. */

type Told = 'id' | 'status' | 'gyproject' | 'gyprojects' | 'gyorgs' | 'goods' | 'addtime' | 'ads'

export interface Donation extends Pick<ProofRow, Told> {
  userid: number
  starid: number
  /** The type of charity. */
  gyobject: number
  /** The donation counts, but the donor's name is hidden. */
  anonymous: boolean
  /** The paid orders. Empty for donations made elsewhere. */
  orders: readonly Order[]
  /** Amount in yuan of a donation made elsewhere. */
  amount: number
  /** Points that a campaign has promised instead of the usual ones. */
  points?: number
  desc: string
  thumbs: string[]
}

export type Gift = Partial<Donation> &
  Pick<Donation, 'userid' | 'starid' | 'gyobject' | 'gyprojects' | 'gyorgs' | 'ads'>

/** Returns the fields of a donation that follow from a project of the catalogue. */
export const giftTo = ({ id, title, ads, type, btorgid }: Project) => ({
  gyobject: type,
  gyproject: id,
  gyprojects: title,
  ads,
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
