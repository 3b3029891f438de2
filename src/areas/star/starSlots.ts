import type { JoinedStar } from '@/state/userRecord'
import type { Star } from './starSrv'

/** The slots for the stars that a user joins. Their order counts, and some may be empty. */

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

/** Puts a star into the wanted slot, or into the first empty one if that is taken. Changes nothing if all are taken. */
export function putStar(slots: Slots, wanted: number, star: SlotStar): Slots {
  const slot = slots[wanted] ? slots.indexOf(undefined) : wanted
  return slot < 0 ? slots : slots.with(slot, star)
}

export const idsIn = (slots: Slots): number[] => slots.flatMap((star) => star?.id ?? [])

/** Returns whether the slots contain the stars that the user has already joined, in the same order. */
export const isSame = (slots: Slots, joined: readonly JoinedStar[]) =>
  idsIn(slots).join() === joined.map(({ starid }) => starid).join()
