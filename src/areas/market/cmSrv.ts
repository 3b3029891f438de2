import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { Merchandise } from './merchandise'

/** A product in the list. */
export interface MerchandiseRow {
  id: number
  name: string
  ads: string
  /** Picture of the product's name. */
  icon: string
  /** Short summary of the available variants. */
  attrs: string
}

/** Custom merchandise, made to order. */
export const useCmSrv = defineModule(
  'cmSrv',
  () => ({ list: [] as MerchandiseRow[] }),
  {
    loadList(args: { query: string; tagids: string[] } & PagingArgs) {
      return this.loadRows('list', APIPATH.custom_dospu, args, {
        // In other records, `attrs` is a list, so a missing text arrives as an empty one.
        shape: (row) => ({ ...row, attrs: String(row.attrs ?? '') }),
      })
    },

    loadDetail: (product: { spuid: number }): Promise<Merchandise | undefined> =>
      call<Merchandise>(APIPATH.custom_dosku, product),
  },
  { shared: 'all' },
)
