import { PAYOUT } from '@/libs/constants'
import { priceText, timesMoney } from '@/libs/core/money'
import type { ProjectWithdrawal } from './consoleRecord'

/** Rules for withdrawing the money of a project. The app and the local service share them. */

export interface FeePlan {
  name: string
  /** The fee as a fraction of the amount. */
  ratio: number
  amount?: { min: number; max: number }
}

export interface PayoutTerms {
  /** 1 while the fee plans are in force. */
  isopen?: number
  fees?: Record<number, FeePlan>
  /** Limits without and with safe withdrawal. */
  deposit_limit?: { free: number; paied: number; month: number }[]
  free_amount?: number
}

/** Fee plans: payment on the same day, free of charge, and for very large amounts. */
export const SAME_DAY = 2
export const FREE = 4
const LARGE = 9
/** Sent while the fee plans are switched off. */
export const NO_PLAN = 0

/** Response code if another withdrawal from the project is pending. */
export const TWO_AT_ONCE = 30002

const tenThousands = (yuan: number) => `${Math.trunc(yuan / 10000)}万`

/**
 * Returns the highest amount of a free and of a paid withdrawal; 0 for no limit. While the fee plans are switched off, the
 * limits don't depend on safe withdrawal.
 */
export function payoutLimits({ isopen, deposit_limit, free_amount }: PayoutTerms, isSafe: boolean) {
  const limits = isopen ? deposit_limit?.[isSafe ? 1 : 0] : undefined
  const { free = 10000, paied = 100000 } = limits ?? {}
  return { free: free < 1 ? (free_amount ?? 0) : free, paied }
}

export const payoutFee = ({ isopen, fees }: PayoutTerms, plan: number, amount: number) =>
  isopen ? timesMoney(amount, fees?.[plan]?.ratio ?? 0) : 0

/** Returns the reason why a fee plan can't be used for this amount. */
export function planObstacle(
  terms: PayoutTerms,
  { plan, amount, isSafe }: { plan: number; amount: number; isSafe: boolean },
): string | undefined {
  // An unknown plan would have no fee.
  if (terms.isopen && !terms.fees?.[plan]) return '请选择提现速度'
  const state = isSafe ? '开启安全提现' : '未开启安全提现'
  const { free, paied } = payoutLimits(terms, isSafe)
  if (plan === FREE) {
    return free && amount > free ? `${state}免费提现最高额度${priceText(free)}.` : undefined
  }
  if (plan === LARGE) {
    if (!isSafe) return '超大金额提现必须开启安全提现才能申请.'
    const { min = 0, max = Infinity } = terms.fees?.[LARGE]?.amount ?? {}
    return amount < min || amount > max
      ? `超大金额提现金额必须在${tenThousands(min)}-${tenThousands(max)}之间.`
      : undefined
  }
  return paied && amount > paied ? `${state}付费提现最高额度${priceText(paied)}.` : undefined
}

/** Whether the money should have arrived by now. */
export const isLate = ({ status, stime, dztime }: ProjectWithdrawal): boolean =>
  status !== PAYOUT.PAID_OUT && status !== PAYOUT.FAILED && stime >= dztime
