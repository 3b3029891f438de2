import type { Missing } from '@/libs/checkForm'

interface AuctionTerms {
  /** How many bidders win. */
  winners: number
  /** The end, in seconds. */
  expire: number
}

const minuteOf = (seconds: number) => Math.floor(seconds / 60)

/** People have paid for their bids, so an auction can't change in a way that makes their chances worse. */
export function bidderObstacle(wanted: AuctionTerms, agreed: AuctionTerms): Missing | undefined {
  // The field of the only row of goods.
  if (wanted.winners < agreed.winners)
    return { name: 'store0', error: '已有人出价，中标人数不能减少' }
  // Forms know no seconds.
  if (minuteOf(wanted.expire) < minuteOf(agreed.expire))
    return { name: 'expire', error: '已有人出价，截止日期不能提前' }
  return undefined
}
