import { APIPATH } from '@/libs/config'
import { write } from '@/libs/core'
import { maskPhone } from '@/libs/mask'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { StationRole } from '@/state/userRecord'

const fail = '网络出现了波动,请重试'

export interface StationMember extends StationRole {
  user: { userid: number; nick: string; avatar: string }
  /**
   * Revision of the member's rights. The service refuses a change if somebody else has made one since this revision.
   */
  edits?: number
  /** 1 for the head of the station, who has all rights. */
  issuper: number
  /** Masked phone number; empty if none is bound. */
  phone: string
  /** `isverify` is 1 after a face check, `status` is 1 once staff have approved it. */
  isverify: number
  status: number
  /**
   * Credit score (0 for none), whether it is confirmed, and whether a proof of it is under review. The service may
   * send the path of the proof instead of 1.
   */
  zmscore: number
  iszmchk: number
  zmattchs: number | string
}

/** A change to an administrator, as logged. */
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

/** Administrators of the user's station, and the log of changes to them. */
export const useTeamerSrv = defineModule(
  'teamerSrv',
  () => ({
    list: [] as StationMember[],
    loger: [] as StationLogEntry[],
    /** Users found by the search for new administrators. */
    Qlist: [] as FoundUser[],
  }),
  {
    async loadMember(): Promise<boolean> {
      const shape = (member: StationMember) => ({
        ...member,
        phone: member.phone && maskPhone(member.phone),
      })
      const options = { shape, fail, onePage: true }
      return (await this.loadRows('list', APIPATH.teamer_member, {}, options)) !== false
    },

    loadLogger(args: PagingArgs & OfStation) {
      return this.loadRows('loger', APIPATH.teamer_member_log, args)
    },

    /** Searches users by id, phone number or name. */
    loadSearch(args: PagingArgs & OfStation & { query: string }) {
      return this.loadRows('Qlist', APIPATH.teamer_search, args)
    },

    doMemberAdd: (body: Grant) => write(APIPATH.teamer_member_add, body, { fail }),

    /**
     * Changes role and rights. `oaccess` has the previous rights, `edits` the revision on which the change is based.
     */
    doMemberEdit: (body: Grant & { oaccess: string[]; edits?: number }) =>
      write(APIPATH.teamer_member_edit, body, { fail }),

    doMemberDel: (body: OfStation & { userid: number }) =>
      write(APIPATH.teamer_member_del, body, { fail }),

    /** Appoints finance supervisors (1), or dismisses them (0). */
    doFinance: (body: OfStation & { isfinance: 0 | 1; userids: number[] }) =>
      write(APIPATH.teamer_finance, body, { fail }),

    /** Switches safe withdrawal on or off. */
    doSafaNotify: (body: OfStation & { issafe: 0 | 1 }) =>
      write(APIPATH.teamer_safenotify, body, { fail }),
  },
)
