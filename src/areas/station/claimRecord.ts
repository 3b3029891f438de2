export const WAITING = 0
export const PASSED = 1
export const FAILED = 2

/** A fan's claim to have done a task, with the station's verdict. */
export interface TaskClaim {
  id: number
  /** Project that the task belongs to. */
  yyaid: number
  userid: number
  user: { nick: string; avatar: string }
  /** How often the fan did the task, and the reward in coins. */
  nsize: number
  coins: number
  stime: number
  /** A verdict is final. */
  status: typeof WAITING | typeof PASSED | typeof FAILED
  /** Reason for a refusal. */
  remark: string
  /** The fan's comment, and the paths of the proofs. */
  attchs: { remark: string; thumbs: string[]; video: string[] }
}
