import type { BidTerms } from '@/components/auctions/bids'
import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import { defineModule } from '@/state/defineModule'
import { withCode } from './openingCode'

const fail = '网络出现了波动,请重试'

/** How an auction stands. */
export interface Standings {
  /** How many bids there were. */
  stats: number
  /** The highest first. */
  list: { userid: number; avatar: string; amount: number }[]
}

/** Auctions of funding projects. An action gives what came, and whoever asked keeps it. */
export const useAuctionSrv = defineModule('auctionSrv', () => ({}), {
  async loadStats(args: { id: number }): Promise<Standings | undefined> {
    const path = APIPATH.auction_stats
    return (await call<{ datas: Standings }>(path, withCode(args), { fail }))?.datas
  },

  /** What the user has to know for a bid. `store` is the number of winners. */
  loadMinprice(args: { yyaid: number; store: number }): Promise<BidTerms | undefined> {
    return call<BidTerms>(APIPATH.auction_minprice, withCode(args), { fail })
  },
})
