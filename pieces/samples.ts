import type { MallGoods } from '@/areas/mall/mallRecord'
import type { PicturePost } from '@/areas/star/mediav2Srv'
import { useRows } from '@/components/lists/useRows'

/** Returns a list with sample rows from the service, for lists that are shown without a feature around them. */
export const useSamples = () =>
  useRows<PicturePost & MallGoods & { price: number }, { total: number; refused?: boolean }>(
    '/pieces/rows',
  )
