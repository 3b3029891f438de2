import { APIPATH } from '@/libs/config'
import { write } from '@/libs/core'
import { defineModule } from '@/state/defineModule'

/** Asks for a refund (1), or no longer (0); staff decide. */
interface RefundRequest {
  id: number
  remark: string
  status: 0 | 1
}

/** What campaigns and the mall have in common. */
export const useOtherSrv = defineModule('otherSrv', () => ({}), {
  doRefunds: (request: RefundRequest) => write(APIPATH.user_order_refunds, request),
})
