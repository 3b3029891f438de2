import { withPlainText } from '@/libs/plainText'

/** Tickets: requests to customer service, and disputes between two users about a refund. */

/** The refund request of a ticket. */
export interface RefundRequest {
  datas: {
    /** Type of reason that the buyer selected. */
    reason: string
    /** The seller's reason for refusing; empty if they have not refused. */
    reject: string
    /** Time of the request in seconds. */
    stime: number
  }
  /** Decision of customer service. */
  sjstr: string
}

/** Closed states: the refund has been decided, or the author has rated customer service. */
export const SETTLED = 1
export const RATED = 2
/** Open states: without a reply, or with a reply from customer service. */
export const NEW = 0
export const OPEN = 3

/** Subject of a refund request, stored as `reftype` of its ticket. Other tickets have 0. */
export const DISPUTED = {
  /** Second-hand goods. */
  GOODS: 1,
  /** A task or a service. */
  JOB: 2,
} as const

export interface Ticket {
  id: number
  /** Ticket number for display. */
  sn: string
  title: string
  data: string
  /** URLs of the pictures. */
  attchs: string[]
  video: string
  /** `NEW`, `OPEN`, `SETTLED` or `RATED`. */
  status: number
  isclose: number
  /** 1 if the seller has refused the refund. */
  isreject: number
  /** 1 if the buyer has asked customer service to decide. */
  isclient: number
  /** User ids of the author, and of the user who should pay the refund. */
  userid: number
  refuserid: number
  /** Id and type of the refund's subject; see `DISPUTED`. */
  refid: number
  reftype: number
  addtime: number
  score: number
  refunds: RefundRequest | null
  /** Only for claims on the funding guarantee: number of completed steps, and a note on each. */
  step?: { step: number; marks: string[] }
}

/** A ticket in the author's list. */
export type TicketRow = Pick<
  Ticket,
  'id' | 'title' | 'data' | 'status' | 'addtime' | 'attchs' | 'video'
> & {
  /** 1 if there is a reply that the author has not seen. */
  isview: number
}

/** A list row as received: `attchs` has either the pictures or the video. */
export type SentRow = Omit<TicketRow, 'attchs' | 'video'> & {
  attchs?: string[] | { video: string } | null
}

export const toRow = ({ attchs, ...sent }: SentRow): TicketRow => {
  const row = withPlainText(sent, 'data')
  return Array.isArray(attchs)
    ? { ...row, attchs, video: '' }
    : { ...row, attchs: [], video: attchs?.video ?? '' }
}

export interface Reply {
  id: number
  addtime: number
  data: string
  /** The text with its format, if customer service has used any. */
  html?: string
  /** Pictures, and documents from customer service. */
  attchs: string[]
  video: string
  /** 0 for customer service. */
  userid: number
  /** `anoyous` is the picture shown to the other party. */
  user: {
    nick: string
    avatar: string
    anoyous: string
    /** Name of the fan station, if a station replies that is not a party to the dispute. */
    site?: string
  }
}

/** Attachments of a new ticket or reply: pictures or a video. */
export interface Attached {
  attchs: string[]
  video: string | null
}

export const isOpen = ({ status }: Pick<Ticket, 'status'>) => status === NEW || status === OPEN

/** Controls that a user sees in a refund dispute. */
export interface DisputeControls {
  /** The user can accept or refuse the refund. */
  decides: boolean
  /** Shows both parties that the refund was refused, until the ticket is closed. */
  refused: boolean
  /** Whether the buyer can ask customer service to decide, or has already done so. */
  ruling: 'askable' | 'asked' | undefined
}

type Dispute = Pick<
  Ticket,
  'refid' | 'reftype' | 'refuserid' | 'status' | 'userid' | 'isreject' | 'isclient'
>

export function disputeControls(ticket: Dispute, viewer: number): DisputeControls {
  const { refid, reftype, refuserid, status, userid, isreject, isclient } = ticket
  const isAbout = refid > 0 && (reftype === DISPUTED.GOODS || reftype === DISPUTED.JOB)
  const isRefused = isreject === 1
  const isAuthor = viewer === userid && isOpen(ticket)
  return {
    refused: isRefused && isOpen(ticket),
    decides: !isRefused && isAbout && refuserid === viewer && status === NEW,
    ruling: !isAuthor ? undefined : isclient ? 'asked' : isRefused ? 'askable' : undefined,
  }
}
