import type { JoinedStar } from '@/state/userRecord'
import type { Star } from './starSrv'

/** The places for the stars that a user joins, in an order that counts. Some may be empty. */

export type SlotStar = Pick<
  Star,
  'id' | 'star' | 'avatar' | 'cover' | 'birthday' | 'constellation' | 'occupation'
>
export type Slots = readonly (SlotStar | undefined)[]

const MOST = 3

export const slotsOf = (joined: readonly JoinedStar[]): Slots =>
  Array.from(
    { length: MOST },
    (_, slot) => joined[slot] && { ...joined[slot], id: joined[slot].starid },
  )

/** Puts a star into the wanted slot, or into the first empty one. When all are taken, nothing changes. */
export function putStar(slots: Slots, wanted: number, star: SlotStar): Slots {
  const slot = slots[wanted] ? slots.indexOf(undefined) : wanted
  return slot < 0 ? slots : slots.with(slot, star)
}

export const idsIn = (slots: Slots): number[] => slots.flatMap((star) => star?.id ?? [])

/** Whether these are the stars that the user has joined already, in the same order. */
export const isSame = (slots: Slots, joined: readonly JoinedStar[]) =>
  idsIn(slots).join() === joined.map(({ starid }) => starid).join()
