import { defineModule } from './defineModule'

/** Auctions among the funding projects: statistics and the least bid. */
export const useAuctionSrv = defineModule('auctionSrv', () => ({}), {})
