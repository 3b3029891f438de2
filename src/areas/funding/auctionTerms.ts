import type { Missing } from '@/libs/checkForm'

interface AuctionTerms {
  /** Number of bidders who win. */
  winners: number
  /** End time in seconds. */
  expire: number
}

const minuteOf = (seconds: number) => Math.floor(seconds / 60)

/**
 * Returns the reason why an auction with bids can't change in this way. Bidders have paid, so their chances must not
 * get worse.
 */
export function bidderObstacle(wanted: AuctionTerms, agreed: AuctionTerms): Missing | undefined {
  // The field in the only row of goods.
  if (wanted.winners < agreed.winners)
    return { name: 'store0', error: '已有人出价，中标人数不能减少' }
  // Compare minutes, because the form has no seconds.
  if (minuteOf(wanted.expire) < minuteOf(agreed.expire))
    return { name: 'expire', error: '已有人出价，截止日期不能提前' }
  return undefined
}
