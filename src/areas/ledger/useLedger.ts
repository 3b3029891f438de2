import { computed } from 'vue'
import { useRecord } from '@/components/loading/useRecord'
import { usePage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import { useBillSrv } from './billSrv'

/** Messages for administrators who lack a right. */
const REFUSALS = {
  P000: '您无权修改账目状态',
  P001: '您无权限编辑账单',
  P002: '您无权查看应援项目',
  P003: '您无权查看监督人',
}

/** Returns the user's rights in the ledger of this page. */
export function useLedgerRights() {
  const sid = Number(usePage().query.sid)
  const userSrv = useUserSrv()
  const isOwn = computed(() => userSrv.station?.id === sid)

  return {
    sid,
    /** The ledger belongs to the user's own station. Only then can the user change anything. */
    isOwn,
    /** Checks a right. Administrators without it see a message, visitors see none. */
    may: (right: keyof typeof REFUSALS) => isOwn.value && userSrv.hasRight(right, REFUSALS[right]),
  }
}

/** Loads the ledger of this page with its figures and projects, for `<LedgerPage :of>`. */
export function useLedger({ isvisit }: { isvisit?: 1 } = {}) {
  const billSrv = useBillSrv()
  let hasCome = false
  const ledger = useRecord(
    async (sid) => {
      const found = await billSrv.loadStats({
        sid: Number(sid),
        // Returning from an entry reloads the ledger, but is not another visit.
        ...(!hasCome && { isvisit }),
      })
      hasCome ||= !!found
      return found
    },
    { by: 'sid' },
  )
  return { ledger, ...useLedgerRights() }
}
