import { VERIFIED, type ProofRow } from '@/areas/charity/donationRecord'
import { seconds } from '../../core/clock'
import { nextId } from '../../core/db'
import type { Order } from '../order/orders'
import { organizationOf, type Project } from './catalogue'

/** What somebody gives in the name of a star, and how it is written down. */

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
