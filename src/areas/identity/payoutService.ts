import type { TypedCode } from '@/areas/account/accountService'
import { APIPATH } from '@/libs/config'
import { ask, succeeded, write } from '@/libs/core'
import type { SentIdCard } from '@/state/userRecord'

/** Requests about the real-name record and the payout accounts. A field that does not change is sent empty. */

/** Loads the user's own real-name record, unmasked. Returns null if there is none, and undefined without a response. */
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

/** Changes the accounts that receive withdrawals. */
export const smPayment = (body: PayoutChange) =>
  write(APIPATH.certify_payment, body, { fail: '网络出现抖动,请重试' })
