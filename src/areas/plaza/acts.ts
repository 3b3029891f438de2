import type { Term } from '@/components/time/useTerm'
import type { PlazaAct } from '@/state/squareRecord'

declare module '@/platform/storage' {
  interface Stored {
    /** Days for which the user has turned off the confirmation of draws and of bids. */
    ishint_draw: string
    ishint_auction: string
  }
}

/** Returns start and end of an activity in milliseconds. */
export const termOf = ({ start, expire }: Pick<PlazaAct, 'start' | 'expire'>): Term => ({
  start: start * 1000,
  end: expire * 1000,
})
