import type { CalendarMonth } from '@/components/time/calendar'
import { APIPATH, Storage } from '@/libs/config'
import { ask, succeeded } from '@/libs/core'
import { getStorage } from '@/platform/storage'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type {
  CaseRow,
  ResourceCategory,
  ResourceConfig,
  ResourceRecord,
  ResourceRow,
} from './resourceRecord'

export interface ResourceFilter {
  query: string
  /** Index of the region that the cities belong to; -1 for none. */
  region: number
  /** Keys of the selected cities. */
  citys: string[]
  /** Ids of the selected types, as strings. */
  type: string[]
  /** Budget as typed. */
  minprice: string
  maxprice: string
  isgysite: 0
}

/** The shop for support placements. */
export const useResSrv = defineModule(
  'resSrv',
  () => ({
    lists: [] as ResourceRow[],
    /** The user has a certified fan station and may use the cooperation price. */
    isstations: false,
    /** Placements similar to the one opened last. */
    ditem: [] as ResourceRow[],
    index: [] as ResourceCategory[],
    config: null as ResourceConfig | null,
    classic: [] as CaseRow[],
    /** Number of entries in the cart. */
    cart: 0,
  }),
  {
    loadIndex() {
      return this.loadRows('index', APIPATH.resource_index, {}, { onePage: true })
    },

    async loadConfig() {
      const reply = await ask<{ config?: ResourceConfig }>(
        APIPATH.resource_config,
        {},
        { scramble: false },
      )
      if (succeeded(reply)) this.initSet({ config: reply.config ?? {} })
    },

    loadList(args: ResourceFilter & PagingArgs) {
      return this.loadRows('lists', APIPATH.resource_dolist, args)
    },

    /** Loads similar placements: those of the same type, without `filterid`. */
    loadItems(args: { filterid: number; type: number } & PagingArgs) {
      return this.loadRows('ditem', APIPATH.resource_dolist, args)
    },

    async loadDetail({ resourceid }: { resourceid: number }): Promise<ResourceRecord | undefined> {
      const reply = await ask<{ resource: ResourceRecord; isstations?: unknown }>(
        APIPATH.resource_detail,
        { resourceid },
      )
      if (!succeeded(reply)) return undefined
      this.isstations = !!reply.isstations
      return reply.resource
    },

    /** Loads the months of a placement's calendar. */
    async loadReserve(args: {
      resourceid: number
      month: number
    }): Promise<CalendarMonth[] | undefined> {
      const path = APIPATH.resource_reserve
      const reply = await ask<{ data: CalendarMonth[] }>(path, args, { scramble: false })
      return succeeded(reply) && reply.data?.length ? reply.data : undefined
    },

    loadClassic(args: { isgy: number; kstr: string } & PagingArgs) {
      return this.loadRows('classic', APIPATH.resource_classic, args, {
        offsetField: 'start',
        scramble: false,
        // `user` is a name, but `normalize` takes a missing one for a deleted user.
        shape: (row) => ({ ...row, user: typeof row.user === 'string' ? row.user : '' }),
      })
    },

    /** Counts the entries of the stored cart. */
    getCart() {
      this.cart = getStorage(Storage.onShopping)?.length ?? 0
    },
  },
  { shared: ['cart'] },
)
