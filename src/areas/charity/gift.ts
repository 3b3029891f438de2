import type { ChosenStar } from '@/libs/starChoice'
import type { Address } from '@/state/userRecord'

/** Shares of a project in a donation. */
export interface Gift {
  /** Id of the project. */
  id: number
  nums: number
  remark: string
}

declare module '@/platform/storage' {
  interface Stored {
    /** The donation that is being paid by bank transfer. */
    dzGYPay: {
      items: Gift
      star: ChosenStar
      /** 1 if the donor stays anonymous. */
      anonymous: number
      email?: string
      address?: Address
    }
  }
}
