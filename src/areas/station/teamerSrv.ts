import { APIPATH } from '@/libs/config'
import { MOST_ROWS } from '@/libs/constants'
import { write } from '@/libs/core'
import { maskPhone } from '@/libs/mask'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { StationRole } from '@/state/userRecord'

const fail = '网络出现了波动,请重试'

/** An administrator of the user's station. */
export interface StationMember extends StationRole {
  user: { userid: number; nick: string; avatar: string }
  /** The mark of the last change of their rights. */
  edits?: number
  /** 1 for the head, who may do everything. */
  issuper: number
  /** Masked; empty when none is bound. */
  phone: string
  /** The face has been checked, and the check approved. */
  isverify: number
  status: number
  /** Credit score (0 for none), whether it is confirmed, and whether proof of it waits. */
  zmscore: number
  iszmchk: number
  zmattchs: number
}

/** What somebody did to an administrator. */
export interface StationLogEntry {
  stime: number
  opuser: { nick: string }
  user: { nick: string }
  remark: string
}

export interface FoundUser {
  id: number
  nickname: string
  avatar: string
}

type OfStation = { sid: number }
type Grant = OfStation & { userid: number; role: number; access: string[] }

/** The administrators of the user's station, and what was done to them. */
export const useTeamerSrv = defineModule(
  'teamerSrv',
  () => ({
    list: [] as StationMember[],
    loger: [] as StationLogEntry[],
    /** Users found by a search. */
    Qlist: [] as FoundUser[],
  }),
  {
    async loadMember(): Promise<boolean> {
      const shape = (member: StationMember) => ({
        ...member,
        phone: member.phone && maskPhone(member.phone),
      })
      const args = { limit: MOST_ROWS }
      return (await this.loadRows('list', APIPATH.teamer_member, args, { shape, fail })) !== false
    },

    loadLogger(args: PagingArgs & OfStation) {
      return this.loadRows('loger', APIPATH.teamer_member_log, args)
    },

    /** Finds users by id, phone number or name. */
    loadSearch(args: PagingArgs & OfStation & { query: string }) {
      return this.loadRows('Qlist', APIPATH.teamer_search, args)
    },

    doMemberAdd: (body: Grant) => write(APIPATH.teamer_member_add, body, { fail }),

    /** `oaccess` is what the administrator could do before, `edits` the mark that they had then. */
    doMemberEdit: (body: Grant & { oaccess?: string[]; edits?: number }) =>
      write(APIPATH.teamer_member_edit, body, { fail }),

    doMemberDel: (body: OfStation & { userid: number }) =>
      write(APIPATH.teamer_member_del, body, { fail }),

    /** Makes administrators supervisors of withdrawals (1), or no longer (0). */
    doFinance: (body: OfStation & { isfinance: 0 | 1; userids: number[] }) =>
      write(APIPATH.teamer_finance, body, { fail }),

    /** Switches safe withdrawal on or off. */
    doSafaNotify: (body: OfStation & { issafe: 0 | 1 }) =>
      write(APIPATH.teamer_safenotify, body, { fail }),
  },
)
