import { dateStr } from '@/libs/core/dates'
import { addMoney, toCents } from '@/libs/core/money'
import { number, refuse, refuseAccess, text, timeOf, type Call } from '../../core/area'
import { seconds } from '../../core/clock'
import { onAccountDeletion, records } from '../../core/db'
import { requireStation, stationOfUser, stationById, type StationRecord } from '../station/stations'
import { sampleLedgers } from './samples'

/** The ledgers of the stations. Balances, sums, counts and charts are all derived from the entries. */

export interface StoredProject {
  id: number
  sid: number
  name: string
  color: string
  remark: string
}

export interface StoredEntry {
  id: number
  sid: number
  /** 0 after the project was deleted. */
  projectid: number
  /** Author of the entry. */
  userid: number
  /** In yuan, negative for expenses. */
  amount: number
  addtime: number
  remark: string
  thumbs: string[]
}

/** A user whom a station has invited to read its ledger. */
export interface StoredReader {
  id: number
  sid: number
  userid: number
  times: number
  lsttime: number
}

export interface Invitation {
  sid: number
  code: string
  /** Remaining number of uses. */
  times: number
  /** Readers removed since the invitation was created. They can't use it again. */
  removed: number[]
  expire: number
}

export interface StoredComment {
  id: number
  billid: number
  userid: number
  /** The first comment of the thread, and the user who is replied to. Both are 0 for a comment on the entry itself. */
  lineid: number
  touserid: number
  text: string
  stime: number
}

export const ledgers = records(sampleLedgers)

/** A station's entries, newest first. */
export const entriesOf = (sid: number) =>
  ledgers.entries
    .filter((row) => row.sid === sid)
    .sort((one, other) => other.addtime - one.addtime || other.id - one.id)

export const projectsIn = (sid: number) => ledgers.projects.filter((row) => row.sid === sid)
export const readersOf = (sid: number) => ledgers.readers.filter((row) => row.sid === sid)
export const isOpen = (sid: number) => !ledgers.closed.includes(sid)

export const sumOf = (entries: readonly Pick<StoredEntry, 'amount'>[]) =>
  addMoney(...entries.map(({ amount }) => amount))

export const dayOf = ({ addtime }: StoredEntry) => dateStr(addtime, 'Ymd')

/** Reads the amount of an entry. Refuses text and amounts below one cent. */
export function amountOf(value: unknown): number {
  const cents = toCents(number(text(value).trim()))
  if (Math.abs(cents) > 1e10) refuse('输入的金额太大')
  return cents ? cents / 100 : refuse('输入的金额必须大于0')
}

/** Reads the date of an entry. Future payments don't belong in a ledger. */
export function paidAt(value: unknown): number {
  const time = timeOf(value)
  return dateStr(time, 'Ymd') > dateStr(seconds(), 'Ymd') ? refuse('日期不能晚于今天') : time
}

const worksFor = (userid: number | undefined, sid: number) =>
  !!userid && stationOfUser(userid)?.id === sid

export const NOT_INVITED = '暂无权限查看,可联系站长开通'

/** Returns the station, or refuses users who may not read its ledger. */
export function requireReader(sid: number, user: Call['user']): StationRecord {
  const station = stationById(sid)
  const isReader = readersOf(sid).some(({ userid }) => userid === user?.id)
  return isOpen(sid) || isReader || worksFor(user?.id, sid) ? station : refuseAccess(NOT_INVITED)
}

/** Checks that the user may read the requested ledger, and returns its station. */
export const readLedger = ({ body, user }: Pick<Call, 'body' | 'user'>) =>
  requireReader(number(body.sid), user)

/** Checks that the requested ledger belongs to the user's own station and that they have one of the rights. */
export function ownLedger(
  { me, body }: Pick<Call, 'body' | 'me'>,
  ...rights: string[]
): StationRecord {
  const station = requireStation(me.id, ...rights)
  return station.id === number(body.sid) ? station : refuseAccess()
}

export const entryIn = ({ id: sid }: StationRecord, id: unknown): StoredEntry =>
  ledgers.entries.find((row) => row.id === number(id) && row.sid === sid) ?? refuse('账单不存在')

onAccountDeletion(({ id }) => {
  ledgers.readers = ledgers.readers.filter(({ userid }) => userid !== id)
})
