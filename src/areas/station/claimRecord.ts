export const WAITING = 0
export const PASSED = 1
export const FAILED = 2

/** What a fan claims to have done for a task, and what became of it. */
export interface TaskClaim {
  id: number
  /** The project that the task belongs to. */
  yyaid: number
  userid: number
  user: { nick: string; avatar: string }
  /** How often they have done it, and what they get for that. */
  nsize: number
  coins: number
  stime: number
  /** Each claim gets one verdict. */
  status: typeof WAITING | typeof PASSED | typeof FAILED
  /** Why it was refused. */
  remark: string
  /** What the fan says, and the paths of the proofs. */
  attchs: { remark: string; thumbs: string[]; video: string[] }
}
