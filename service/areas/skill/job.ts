import { LISTED, type SkillOrder } from '@/areas/skill/skillRecord'
import { seconds } from '../../core/clock'
import { nextId } from '../../core/db'

/** The part of a job that is kept; the rest follows from orders, tickets and time. */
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

/** A task that somebody has posted, or a service that was bought. */
export interface Job extends Pick<SkillOrder, Kept> {
  /** Who would do it, in the order in which they came. */
  candidates: number[]
  /** When it came to the top of the board. */
  top: number
  /** When its executor has reported that it is done; 0 before. */
  reported: number
  /** 1 to 5; 0 while its owner has given none. */
  grade: number
  /** Staff have taken it down, and look at it before it is listed again. */
  blocked: boolean
  /** The end about which the owner of a task has had a notice. */
  told: number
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
    // Only samples begin after their end.
    told: known.expire && known.expire <= seconds() ? known.expire : 0,
    ...known,
  }
}
