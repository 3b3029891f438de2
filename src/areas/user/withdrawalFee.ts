import { timesMoney, type Amount } from '@/libs/core/money'

/** Smallest balance of a wallet (yuan) from which money can be withdrawn. */
export const LEAST_BALANCE = 1

/** Returns the fee of a withdrawal. The minimum is one cent, otherwise many small withdrawals would be free. */
export function withdrawalFee(amount: Amount, ratio: number): number {
  const fee = timesMoney(amount, ratio)
  return Number(amount) * ratio > 0 ? Math.max(fee, 0.01) : fee
}
