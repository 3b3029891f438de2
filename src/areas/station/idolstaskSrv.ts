import { APIPATH } from '@/libs/config'
import { write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { FAILED, PASSED, TaskClaim } from './claimRecord'

interface ClaimFilter extends PagingArgs {
  /** The project. */
  id: number
  /** -1 for all. */
  status: number
  /** 1 for the user's own. */
  ismine?: 0 | 1
}

interface Verdict {
  taskid: number
  yyaid: number
  status: typeof PASSED | typeof FAILED
  /** Why it is refused. */
  remark: string
}

/** What fans claim to have done for a task, for them and for the station that judges it. */
export const useIdolstaskSrv = defineModule(
  'idolstaskSrv',
  () => ({
    list: [] as TaskClaim[],
    /** The open one. */
    detail: null as TaskClaim | null,
  }),
  {
    loadList(args: ClaimFilter) {
      // Claims may lack pictures, videos or both.
      const shape = ({ attchs, ...claim }: TaskClaim): TaskClaim => ({
        ...claim,
        attchs: {
          remark: attchs?.remark ?? '',
          thumbs: attchs?.thumbs ?? [],
          video: attchs?.video ?? [],
        },
      })
      return this.loadRows('list', APIPATH.idols_taskClaims, args, { shape })
    },

    doCheck(args: Verdict) {
      return write(APIPATH.idols_taskCheck, args, { fail: '网络出现了波动,请重试' })
    },

    /** Writes a verdict to its claim, wherever that stands in the list by now. */
    initList({ id, ...verdict }: Pick<TaskClaim, 'id' | 'status' | 'remark'>) {
      const judged = (claim: TaskClaim) => (claim.id === id ? { ...claim, ...verdict } : claim)
      this.list = this.list.map(judged)
      this.detail = this.detail && judged(this.detail)
    },
  },
)
