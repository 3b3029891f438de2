import type { TicketRow } from '@/areas/help/ticketRecord'
import { APIPATH } from '@/libs/config'
import { call, write } from '@/libs/core'
import { defineModule } from '@/state/defineModule'
import type { Station } from '@/state/userRecord'

/** Sits on the council of a star, or (with another status than 1) has applied. */
export interface CouncilMember {
  id: number
  userid: number
  avatar: string
  status: number
}

/** What a council sees of its star: the money of each day, and who is complained about the most. */
export interface Oversight {
  payStats: { daily: { name: string; value: number }[] }
  evtSites: { sid: number; name: string; avatar: string; nsize: number }[]
}

export type Complaint = Pick<TicketRow, 'id' | 'title' | 'data' | 'addtime' | 'status'>
export type WatchedStation = Pick<Station, 'id' | 'name' | 'avatar'>

const fail = '网络出现了波动,请重试'

/** The fan stations that watch over the others of their star. Its lists belong to their pages. */
export const useCouncilSrv = defineModule('councilSrv', () => ({}), {
  doApply: (body: { starid: number; remarks: string[] }) =>
    write(APIPATH.council_apply, body, { fail }),

  /** The kinds of operations, `'1'` to `'4'`, for which the user's request is under review. */
  async getApstatus(args: { starid: number }): Promise<string[] | undefined> {
    const reply = await call<{ optypes?: string[] }>(APIPATH.council_apstatus, args, { fail })
    return reply && (reply.optypes ?? []).map(String)
  },

  loadDetail: (args: { starid: number }) => call<Oversight>(APIPATH.council_main, args, { fail }),

  /** Asks staff for an operation against a station. */
  doDtevent: (body: { sid: number; optype: string; remark: string; thumbs: string[] }) =>
    write(APIPATH.council_dtevent, body, { fail }),
})
