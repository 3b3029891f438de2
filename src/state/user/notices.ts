import { APIPATH } from '@/libs/config'
import type { PagingArgs } from '../defineModule'
import { definePart } from '../part'
import type { SiteNotice, UserCounters } from '../userRecord'

/** Notices of the service, and the unread counts. */
export const notices = definePart(
  () => ({ config: { webims: 0 } as UserCounters, sitemsgs: [] as SiteNotice[] }),
  {
    loadSiteMsgs(args: PagingArgs = {}) {
      return this.loadRows('sitemsgs', APIPATH.sitemsg_list, args, { offsetField: 'start' })
    },

    resetSitemsgs() {
      this.config = { ...this.config, sitemsgs: 0 }
    },

    resetWebIMmsgs({ webims }: { webims?: number }) {
      this.config = { ...this.config, webims: webims || 0 }
    },
  },
)
