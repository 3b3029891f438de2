import { APIPATH } from '@/libs/config'
import { ask, parseAttachments, succeeded } from '@/libs/core'
import { defineModule } from '@/state/defineModule'
import type { RefundRequest, Ticket } from './ticketRecord'

/** The refund that a ticket is about comes as JSON text. */
type SentTicket = Omit<Ticket, 'refunds'> & { refunds?: string | null }

/** The help centre and its tickets. */
export const useHcenterSrv = defineModule('hcenterSrv', () => ({}), {
  async loadDetail(ticket: { eventid: number }): Promise<Ticket | undefined> {
    const reply = await ask<{ event: SentTicket }>(APIPATH.hcenter_detail, ticket)
    if (!succeeded(reply) || !reply.event) return undefined
    const { refunds, ...event } = reply.event
    return { ...event, refunds: refunds ? (parseAttachments(refunds) as RefundRequest) : null }
  },
})
