import { expect, test } from 'vitest'
import { bidderObstacle } from './auctionTerms'

const MINUTE = 60
const agreed = { winners: 3, expire: 100 * MINUTE + 30 }

test.each([
  ['no change, except for the seconds that the form omits', { expire: 100 * MINUTE }, undefined],
  ['more winners and a later end', { winners: 4, expire: 101 * MINUTE }, undefined],
  ['fewer winners', { winners: 2 }, 'store0'],
  ['an earlier end', { expire: 99 * MINUTE }, 'expire'],
])('an auction with bids: %s', (_, change, field) => {
  expect(bidderObstacle({ ...agreed, ...change }, agreed)?.name).toBe(field)
})
