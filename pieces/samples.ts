import { defineModule, type PagingArgs } from '@/state/defineModule'

export interface Sample {
  id: number
  title: string
  price: number
  ads: string
}

/** Rows as the service sends them, for lists that are only shown. */
export const useSamples = defineModule('samples', () => ({ list: [] as Sample[] }), {
  load(args: PagingArgs & { total: number; refused?: boolean }) {
    return this.loadRows('list', '/pieces/rows', args)
  },
})
