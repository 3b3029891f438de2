import type { PictureSize } from '@/state/configSrv'
import { defineModule } from '@/state/defineModule'

export interface MallGoods {
  id: number
  name: string
  ads: string
  adssize?: PictureSize | null
  /** A page of its own; without one the goods page shows it. */
  link?: string
  shop?: { logo: string; name: string }
}

/** The official mall. */
export const useMallSrv = defineModule('mallSrv', () => ({}), {})
