import { computed } from 'vue'
import { useRecord } from '@/components/loading/useRecord'
import { usePage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import { useBillSrv } from './billSrv'

/** What administrators read who lack a right. */
const REFUSALS = {
  P000: '您无权修改账目状态',
  P001: '您无权限编辑账单',
  P002: '您无权查看应援项目',
  P003: '您无权查看监督人',
}

/** Who may do what in the ledger that the page is about. */
export function useLedgerRights() {
  const sid = Number(usePage().query.sid)
  const userSrv = useUserSrv()
  const isOwn = computed(() => userSrv.station?.id === sid)

  return {
    sid,
    /** It belongs to the user's own station: only there can anything be changed. */
    isOwn,
    /** Whether the user has a right there. Visitors are refused without a word. */
    may: (right: keyof typeof REFUSALS) => isOwn.value && userSrv.hasRight(right, REFUSALS[right]),
  }
}

/** The ledger that the page is about, with its figures and projects, for a `<LedgerPage :of>`. */
export function useLedger({ isvisit }: { isvisit?: 1 } = {}) {
  const billSrv = useBillSrv()
  let hasCome = false
  const ledger = useRecord(
    async (sid) => {
      const found = await billSrv.loadStats({
        sid: Number(sid),
        // Who comes back from an entry has not come anew.
        ...(!hasCome && { isvisit }),
      })
      hasCome ||= !!found
      return found
    },
    { by: 'sid' },
  )
  return { ledger, ...useLedgerRights() }
}
