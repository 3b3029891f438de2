import { PAYOUT } from '@/libs/constants'
import { priceText, timesMoney } from '@/libs/core/money'
import type { ProjectWithdrawal } from './consoleRecord'

/** What it takes to pay out the money of a project. Phone and service ask by the same rules. */

export interface FeePlan {
  name: string
  /** The fee as a fraction of the amount. */
  ratio: number
  amount?: { min: number; max: number }
}

export interface PayoutTerms {
  /** The plans are in force. */
  isopen?: number
  fees?: Record<number, FeePlan>
  /** Without safe withdrawal, and with it. */
  deposit_limit?: { free: number; paied: number; month: number }[]
  free_amount?: number
}

/** The plan that pays on the same day, the one that costs nothing, and the one for very large sums. */
export const SAME_DAY = 2
export const FREE = 4
const LARGE = 9

/** The service's word for a project of which another withdrawal is under way. */
export const TWO_AT_ONCE = 30002

const tenThousands = (yuan: number) => `${Math.trunc(yuan / 10000)}万`

/** The most that one withdrawal can be, free of charge and against a fee; 0 for no limit. */
export function payoutLimits(terms: PayoutTerms, isSafe: boolean) {
  const { free = 10000, paied = 100000 } = terms.deposit_limit?.[isSafe ? 1 : 0] ?? {}
  return { free: free < 1 ? (terms.free_amount ?? 0) : free, paied }
}

export const payoutFee = ({ isopen, fees }: PayoutTerms, plan: number, amount: number) =>
  isopen ? timesMoney(amount, fees?.[plan]?.ratio ?? 0) : 0

/** Why a plan does not fit the amount. */
export function planObstacle(
  terms: PayoutTerms,
  { plan, amount, isSafe }: { plan: number; amount: number; isSafe: boolean },
): string | undefined {
  if (!terms.isopen) return undefined
  // One that nobody offers would cost nothing.
  if (!terms.fees?.[plan]) return '请选择提现速度'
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

/** The money should have arrived by now. */
export const isLate = ({ status, stime, dztime }: ProjectWithdrawal): boolean =>
  status !== PAYOUT.PAID_OUT && status !== PAYOUT.FAILED && stime >= dztime
