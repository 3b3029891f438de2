import type { TypedCode } from '@/areas/account/accountService'
import { APIPATH } from '@/libs/config'
import { ask, succeeded, write } from '@/libs/core'
import type { SentIdCard } from '@/state/userRecord'

/** The real-name record, and where a station is paid. A field that stays as it is goes out empty. */

/** The user's own real-name record, in full; null without one, and nothing when no answer came. */
export async function smIdCard(): Promise<SentIdCard | null | undefined> {
  const reply = await ask<{ data?: SentIdCard }>(APIPATH.certify_idcard)
  return reply && ((succeeded(reply) && reply.data) || null)
}

interface Bank {
  bankname: string
  bankno: string
}

export interface PayoutChange extends TypedCode, Bank {
  alipay: string
  aliname: string
}

/** Changes where withdrawals are paid to. */
export const smPayment = (body: PayoutChange) =>
  write(APIPATH.certify_payment, body, { fail: '网络出现抖动,请重试' })
