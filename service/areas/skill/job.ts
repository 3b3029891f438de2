import { LISTED, type SkillOrder } from '@/areas/skill/skillRecord'
import { seconds } from '../../core/clock'
import { nextId } from '../../core/db'

/** Stored fields of a job. All others are derived from orders, tickets and the time. */
type Kept =
  | 'id'
  | 'idstr'
  | 'userid'
  | 'opuserid'
  | 'title'
  | 'desc'
  | 'sdesc'
  | 'ads'
  | 'thumbs'
  | 'ostype'
  | 'price'
  | 'expire'
  | 'stime'
  | 'status'
  | 'ischeck'
  | 'isconfirm'
  | 'isoverpay'
  | 'original'
  | 'serviceid'
  | 'merchantid'

/** A task posted by a user, or a purchased service. */
export interface Job extends Pick<SkillOrder, Kept> {
  /** Users who have applied for the task, oldest application first. */
  candidates: number[]
  /** Time of the last refresh, which moves the task to the top of the board. */
  top: number
  /** Time at which the executor reported the work as done, or 0. */
  reported: number
  /** Rating by the owner from 1 to 5, or 0. */
  grade: number
  /** Staff have taken it down, and review it before it is listed again. */
  blocked: boolean
  /** The `expire` time that the owner was last notified about. */
  notifiedFor: number
}

export const newJobId = () => nextId('skillJob', 8801)

export type About = Pick<Job, 'userid' | 'title' | 'desc' | 'ads' | 'ostype' | 'price'>

export function newJob({
  id = newJobId(),
  stime = seconds(),
  ...known
}: About & Partial<Job>): Job {
  return {
    id,
    idstr: crypto.randomUUID().slice(0, 13),
    opuserid: 0,
    sdesc: '',
    thumbs: [],
    expire: 0,
    stime,
    top: stime,
    status: LISTED,
    ischeck: 1,
    isconfirm: 0,
    isoverpay: 0,
    original: 0,
    serviceid: 0,
    merchantid: 0,
    candidates: [],
    reported: 0,
    grade: 0,
    blocked: false,
    // Only samples are created after their end.
    notifiedFor: known.expire && known.expire <= seconds() ? known.expire : 0,
    ...known,
  }
}
