import { dateStr } from '@/libs/core/dates'
import { addMoney, toCents } from '@/libs/core/money'
import { number, refuse, text, timeOf, type Call } from '../../core/area'
import { seconds } from '../../core/clock'
import { onAccountDeletion, records } from '../../core/db'
import { requireStation, stationOf, stationWith, type StationRecord } from '../station/stations'
import { sampleLedgers } from './samples'

/**
 * The accounts of the stations. What is left, sums, counts and charts are all worked out from the entries.
 */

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
  /** 0 once its project has been deleted. */
  projectid: number
  /** Who wrote it down. */
  userid: number
  /** In yuan; what was spent is below 0. */
  amount: number
  addtime: number
  remark: string
  thumbs: string[]
}

/** Somebody who may look into a ledger that is not open to everybody. */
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
  /** How many people can still use it. */
  times: number
  /** Whom the station has removed since: they don't come back by it. */
  removed: number[]
  expire: number
}

export interface StoredComment {
  id: number
  billid: number
  userid: number
  /** The comment that began the thread, and who is answered; 0 for one about the entry. */
  lineid: number
  touserid: number
  text: string
  stime: number
}

export const ledgers = records(sampleLedgers)

/** The entries of a station, the newest first. */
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

/** The amount of an entry: cents that are none are refused like letters. */
export function amountOf(value: unknown): number {
  const cents = toCents(number(text(value).trim()))
  if (Math.abs(cents) > 1e10) refuse('输入的金额太大')
  return cents ? cents / 100 : refuse('输入的金额必须大于0')
}

/** When money came or went. What is yet to come is in no account. */
export function paidAt(value: unknown): number {
  const time = timeOf(value)
  return dateStr(time, 'Ymd') > dateStr(seconds(), 'Ymd') ? refuse('日期不能晚于今天') : time
}

const NO_ACCESS = 30999

const worksFor = (userid: number | undefined, sid: number) =>
  !!userid && stationOf(userid)?.id === sid

/** Refuses whoever may not look into the ledger of a station. */
export function demandReader(sid: number, user: Call['user']): StationRecord {
  const station = stationWith(sid)
  const isReader = readersOf(sid).some(({ userid }) => userid === user?.id)
  return isOpen(sid) || isReader || worksFor(user?.id, sid)
    ? station
    : refuse('暂无权限查看,可联系站长开通', NO_ACCESS)
}

/** The ledger that a call is about, for looking into it. */
export const readLedger = ({ body, user }: Pick<Call, 'body' | 'user'>) =>
  demandReader(number(body.sid), user)

/** The ledger of the caller's own station, who needs a right to change it. */
export function ownLedger({ me, body }: Pick<Call, 'body' | 'me'>, right: string): StationRecord {
  const station = requireStation(me.id, right)
  return station.id === number(body.sid) ? station : refuse('您暂无权限')
}

export const entryIn = ({ id: sid }: StationRecord, id: unknown): StoredEntry =>
  ledgers.entries.find((row) => row.id === number(id) && row.sid === sid) ?? refuse('账单不存在')

onAccountDeletion(({ id }) => {
  ledgers.readers = ledgers.readers.filter(({ userid }) => userid !== id)
})
