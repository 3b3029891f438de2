import type { Term } from '@/components/time/useTerm'
import type { PlazaAct } from '@/state/squareRecord'

declare module '@/platform/storage' {
  interface Stored {
    /** The days on which the user wants no more questions before a draw, and before a bid. */
    ishint_draw: string
    ishint_auction: string
  }
}

/** When an activity of the coin plaza runs. */
export const termOf = ({ start, expire }: Pick<PlazaAct, 'start' | 'expire'>): Term => ({
  start: start * 1000,
  end: expire * 1000,
})
