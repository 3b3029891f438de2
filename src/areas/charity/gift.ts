import type { ChosenStar } from '@/libs/starChoice'
import type { Address } from '@/state/userRecord'

/** Shares of a project that somebody gives. */
export interface Gift {
  /** Of the project. */
  id: number
  nums: number
  remark: string
}

declare module '@/platform/storage' {
  interface Stored {
    /** A gift that is paid by a transfer. */
    dzGYPay: {
      items: Gift
      star: ChosenStar
      /** 1 when nobody shall know who gives. */
      anonymous: number
      email?: string
      address?: Address
    }
  }
}
