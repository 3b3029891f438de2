import type { BidTerms } from '@/components/auctions/bids'
import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import { defineModule } from '@/state/defineModule'
import { withCode } from './openingCode'

const fail = '网络出现了波动,请重试'

/** The current state of an auction. */
export interface Standings {
  /** Number of bids. */
  stats: number
  /** Bidders, the highest bid first. */
  list: { userid: number; avatar: string; amount: number }[]
}

/** Auctions of funding projects. Actions return the response and store nothing. */
export const useAuctionSrv = defineModule('auctionSrv', () => ({}), {
  async loadStats(args: { id: number }): Promise<Standings | undefined> {
    const path = APIPATH.auction_stats
    const { datas } = (await call<{ datas?: Standings }>(path, withCode(args), { fail })) ?? {}
    return datas && { ...datas, list: datas.list ?? [] }
  },

  /** Loads the terms for a bid. `store` is the number of winners. */
  loadMinprice(args: { yyaid: number; store: number }): Promise<BidTerms | undefined> {
    return call<BidTerms>(APIPATH.auction_minprice, withCode(args), { fail, handlesFailure: true })
  },
})
