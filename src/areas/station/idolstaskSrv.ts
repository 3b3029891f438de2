import { APIPATH } from '@/libs/config'
import { write } from '@/libs/core'
import { withDefaults } from '@/libs/withDefaults'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { FAILED, PASSED, TaskClaim } from './claimRecord'

interface ClaimFilter extends PagingArgs {
  /** Id of the project. */
  id: number
  /** -1 for all states. */
  status: number
  /** 1 for the user's own claims only. */
  ismine?: 0 | 1
}

interface Verdict {
  taskid: number
  yyaid: number
  status: typeof PASSED | typeof FAILED
  /** Reason for a refusal. */
  remark: string
}

/** Fans' claims for tasks, as seen by the fans and by the station that reviews them. */
export const useIdolstaskSrv = defineModule(
  'idolstaskSrv',
  () => ({
    list: [] as TaskClaim[],
    /** The claim on the detail page. */
    detail: null as TaskClaim | null,
  }),
  {
    loadList(args: ClaimFilter) {
      // The service may omit pictures, videos or both.
      const shape = (claim: TaskClaim): TaskClaim => ({
        ...claim,
        attchs: withDefaults(claim.attchs, { remark: '', thumbs: [], video: [] }),
      })
      return this.loadRows('list', APIPATH.idols_taskClaims, args, { shape })
    },

    doCheck(args: Verdict) {
      return write(APIPATH.idols_taskCheck, args, { fail: '网络出现了波动,请重试' })
    },

    /** Stores a verdict in its claim, both in the list and on the detail page. */
    initList({ id, ...verdict }: Pick<TaskClaim, 'id' | 'status' | 'remark'>) {
      const judged = (claim: TaskClaim) => (claim.id === id ? { ...claim, ...verdict } : claim)
      this.list = this.list.map(judged)
      this.detail = this.detail && judged(this.detail)
    },
  },
)
