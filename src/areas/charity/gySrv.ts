import { cachedReply } from '@/libs/cachedReply'
import { APIPATH } from '@/libs/config'
import { call, HOUR } from '@/libs/core'
import { withDefaults } from '@/libs/withDefaults'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type {
  CharityConfig,
  CharityDetail,
  CharityFilter,
  CharityHome,
  CharityOrganization,
  CharityRow,
} from './charityRecord'

/** Charity projects. The record of a single project or organisation belongs to the page that shows it. */
export const useGySrv = defineModule(
  'gySrv',
  () => ({
    config: null as CharityConfig | null,
    lists: [] as CharityRow[],
  }),
  {
    async loadConfig({ skipCache = false } = {}) {
      const path = APIPATH.benefit_config
      const reply = await cachedReply<{ config?: Partial<CharityConfig> }>({
        path,
        lifetime: HOUR,
        skipCache,
      })
      const empty = { region: [], rktype: [], gyobject: [], gyfeedback: [], ratiofee: 0 }
      if (reply) this.config = withDefaults(reply.config, empty)
    },

    async loadIndex(args: { size: number }) {
      const body = { ...args, shortname: 1 }
      const reply = await call<CharityHome>(APIPATH.benefit_index, body, { fail: false })
      return reply && { ...reply, category: reply.category ?? [] }
    },

    loadList(args: CharityFilter & PagingArgs) {
      return this.loadRows('lists', APIPATH.benefit_list, args)
    },

    async loadOrganization(args: { orgid: number }) {
      const path = APIPATH.benefit_org
      return (await call<{ orgs: CharityOrganization }>(path, args, { fail: false }))?.orgs
    },

    loadDetail: (args: { id: number }) =>
      call<CharityDetail>(APIPATH.benefit_detail, args, { fail: false }),
  },
  { shared: 'all' },
)
