import { timesMoney, type Amount } from '@/libs/core/money'

/** What a withdrawal costs: at least a cent, or many small ones would cost nothing. */
export function withdrawalFee(amount: Amount, ratio: number): number {
  const fee = timesMoney(amount, ratio)
  return Number(amount) * ratio > 0 ? Math.max(fee, 0.01) : fee
}
