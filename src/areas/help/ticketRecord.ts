/** A case between two users, or between a user and customer service. */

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
  /** What the refund is about: 1 market goods, 2 a skill task. */
  refid: number
  reftype: number
  addtime: number
  score: number
  refunds: RefundRequest | null
}
