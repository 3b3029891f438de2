import type { MallGoods } from '@/areas/mall/mallRecord'
import type { PicturePost } from '@/areas/star/mediav2Srv'
import { useRows } from '@/components/lists/useRows'

/** Rows as the service sends them, for lists that only show themselves. */
export const useSamples = () =>
  useRows<PicturePost & MallGoods & { price: number }, { total: number; refused?: boolean }>(
    '/pieces/rows',
  )
