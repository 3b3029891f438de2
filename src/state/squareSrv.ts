import type { DiscountCard } from '@/libs/core'
import { defineModule } from './defineModule'

/** The coin plaza: cards, exchanges, lotteries. */
export const useSquareSrv = defineModule(
  'squareSrv',
  () => ({
    /** The card chosen for the next payment. */
    setCard: null as DiscountCard | null,
  }),
  {},
  { ofUser: ['setCard'] },
)
