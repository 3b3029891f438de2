/** A case between a user and customer service, or between two users who disagree about a refund. */

/** The refund that a ticket is about. */
export interface RefundRequest {
  datas: {
    /** The kind of reason that the buyer chose. */
    reason: string
    /** Why the other side refused; empty while it has not. */
    reject: string
    /** When the money was asked for, in seconds. */
    stime: number
  }
  /** What customer service has decided. */
  sjstr: string
}

/** Finished: the money is back or stays, or the author has rated what customer service did. */
export const SETTLED = 1
export const RATED = 2
/** Still going on: nobody has answered yet, or customer service has. */
export const NEW = 0
export const OPEN = 3

/** What a refund is about, as the `reftype` of its ticket tells it; other tickets have 0. */
export const DISPUTED = {
  /** Second-hand goods. */
  GOODS: 1,
  /** A task or a service. */
  JOB: 2,
} as const

export interface Ticket {
  id: number
  /** The number that people see. */
  sn: string
  title: string
  data: string
  /** Addresses of its pictures. */
  attchs: string[]
  video: string
  /** 0 new, 3 open, 1 and 2 finished. */
  status: number
  isclose: number
  /** 1 once the other side refused the refund. */
  isreject: number
  /** 1 once the buyer asked customer service to decide. */
  isclient: number
  /** Who wrote it, and who is to give money back. */
  userid: number
  refuserid: number
  /** What the refund is about, by `DISPUTED`. */
  refid: number
  reftype: number
  addtime: number
  score: number
  refunds: RefundRequest | null
  /** Of a claim: how many steps are taken, and a note to each. */
  step?: { step: number; marks: string[] }
}

/** A ticket in the list of its author. */
export type TicketRow = Pick<
  Ticket,
  'id' | 'title' | 'data' | 'status' | 'addtime' | 'attchs' | 'video'
> & {
  /** There is an answer that the author has not seen. */
  isview: number
}

/** In the list, a ticket with a video has it in the place of the pictures. */
export type SentRow = Omit<TicketRow, 'attchs' | 'video'> & {
  attchs?: string[] | { video: string } | null
}

export const toRow = ({ attchs, ...row }: SentRow): TicketRow =>
  Array.isArray(attchs)
    ? { ...row, attchs, video: '' }
    : { ...row, attchs: [], video: attchs?.video ?? '' }

export interface Reply {
  id: number
  addtime: number
  data: string
  /** Pictures, and documents of customer service. */
  attchs: string[]
  video: string
  /** 0 is customer service. */
  userid: number
  /** `anoyous` is the picture that the other side sees. */
  user: {
    nick: string
    avatar: string
    anoyous: string
    /** The fan station in whose name somebody answers who is no side in the ticket. */
    site?: string
  }
}

/** What goes with a ticket or an answer: its pictures or its video. */
export interface Attached {
  attchs: string[]
  video: string | null
}

export const isOpen = ({ status }: Pick<Ticket, 'status'>) => status === NEW || status === OPEN

/** What somebody can do about the refund that a ticket is about. */
export interface DisputeControls {
  /** The other side decides. */
  decides: boolean
  /** Everybody sees that it has refused, until the case is settled. */
  refused: boolean
  /** The buyer can call for a ruling, or has done so. */
  ruling: 'askable' | 'asked' | undefined
}

type Dispute = Pick<
  Ticket,
  'refid' | 'reftype' | 'refuserid' | 'status' | 'userid' | 'isreject' | 'isclient'
>

export function disputeControls(ticket: Dispute, viewer: number): DisputeControls {
  const { refid, reftype, refuserid, status, userid, isreject, isclient } = ticket
  const isAbout = refid > 0 && (reftype === DISPUTED.GOODS || reftype === DISPUTED.JOB)
  const isRefused = Number(isreject) === 1
  const isAuthor = viewer === userid && isOpen(ticket)
  return {
    refused: isRefused && isOpen(ticket),
    decides: !isRefused && isAbout && refuserid === viewer && status === NEW,
    ruling: !isAuthor ? undefined : isclient ? 'asked' : isRefused ? 'askable' : undefined,
  }
}
