import type { PicturePost } from '@/areas/star/mediav2Srv'
import { defineModule, type PagingArgs } from '@/state/defineModule'

/** Rows as the service sends them, for lists that only show themselves. */
export const useSamples = defineModule(
  'samples',
  () => ({ list: [] as (PicturePost & { price: number })[] }),
  {
    load(args: PagingArgs & { total: number; refused?: boolean }) {
      return this.loadRows('list', '/pieces/rows', args)
    },
  },
)
