import type { WithdrawalReview } from '@/areas/funding/consoleRecord'
import { PAYOUT } from '@/libs/constants'
import { lastMinuteText } from '@/libs/core'

/** Texts about the payout of a withdrawal. */

/** Returns the expected payout day with a note about delays. `today` is in seconds. */
export function payoutPlan(
  { status, stime, dotime }: Pick<WithdrawalReview, 'status' | 'stime' | 'dotime'>,
  today: number,
): { note: string; day: string } {
  const isLate = status === PAYOUT.SUPERVISED && today > dotime
  const note = isLate
    ? '（审核未处理已延期）'
    : status === PAYOUT.UNDER_WAY && stime !== dotime
      ? stime < dotime
        ? '（审核中）'
        : '（审核延期）'
      : ''
  return { note, day: isLate ? '待定日期' : lastMinuteText(dotime) }
}

/** Formats 0.006 as 0.60%. */
export const feeRate = (ratio: number) => (ratio > 0 ? `${(ratio * 100).toFixed(2)}%` : '0')
