import type { TicketRow } from '@/areas/help/ticketRecord'
import { APIPATH } from '@/libs/config'
import { call, write } from '@/libs/core'
import { defineModule } from '@/state/defineModule'
import type { Station } from '@/state/userRecord'

/** Member of a star's council if `status` is 1, otherwise an applicant. */
export interface CouncilMember {
  id: number
  userid: number
  avatar: string
  status: number
}

/** Data that a council sees about its star: daily payments, and the stations with the most complaints. */
export interface Oversight {
  payStats?: { daily?: { name: string; value: number }[] }
  evtSites: { sid: number; name: string; avatar: string; nsize: number }[]
}

export type Complaint = Pick<TicketRow, 'id' | 'title' | 'data' | 'addtime' | 'status'>
export type WatchedStation = Pick<Station, 'id' | 'name' | 'avatar'>

const fail = '网络出现了波动,请重试'

/**
 * Councils: fan stations that supervise the other stations of their star. The lists belong to the pages that show them.
 */
export const useCouncilSrv = defineModule(
  'councilSrv',
  () => ({
    /** Operations (`'1'` to `'4'`, see `OPERATIONS`) for which the user's request is under review. */
    optypes: [] as string[],
  }),
  {
    doApply: (body: { starid: number; remarks: string[] }) =>
      write(APIPATH.council_apply, body, { fail }),

    /** Loads `optypes`. After a failure, the previous ones stay. */
    async getApstatus(args: { starid: number }) {
      const options = { fail, handlesFailure: true, latest: true }
      const reply = await call<{ optypes?: unknown[] }>(APIPATH.council_apstatus, args, options)
      if (reply) this.optypes = (reply.optypes ?? []).map(String)
    },

    loadDetail: (args: { starid: number }) => call<Oversight>(APIPATH.council_main, args, { fail }),

    /** Asks staff for an operation against a station. */
    async doDtevent(body: { sid: number; optype: string; remark: string; thumbs: string[] }) {
      const isSent = await write(APIPATH.council_dtevent, body, { fail })
      if (isSent) this.optypes = [...this.optypes, body.optype]
      return isSent
    },
  },
)
