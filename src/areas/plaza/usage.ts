/** Where a card can be used, by its usage area. */
export const USED_ON: Record<number, string> = {
  0: '/pages/resource/list',
  1: '/pages/mine/station/idols',
  2: '/pages/resource/list',
  3: '/pages/market/customize',
  4: '/pages/skill/index',
  5: '/pages/index/kmall',
  6: '/pages/market/list',
  7: '/pages/mall/list',
  8: '/pages/benefit/index',
}

/** The area for the fees of withdrawals: of what a station has raised, or from one's own wallet. */
export const WITHDRAWALS = 1
export const OWN_WALLET = '/pages/mine/wallet'
