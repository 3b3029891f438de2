/** What somebody claims to have done for a task, and what became of it. */
export const WAITING = 0
export const PASSED = 1
export const FAILED = 2

export interface Claim {
  id: number
  yyaid: number
  userid: number
  /** How often they have done it. */
  nsize: number
  remark: string
  /** Paths of the proofs. */
  thumbs: string[]
  video: string[]
  stime: number
  /** Each claim gets one verdict. */
  status: typeof WAITING | typeof PASSED | typeof FAILED
  /** Why it was refused. */
  reason: string
}
