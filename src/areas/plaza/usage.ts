import { USAGE } from '@/state/squareRecord'

/** Page on which a card can be used, by its usage area. */
export const USED_ON: Record<number, string> = {
  [USAGE.EVERYWHERE]: '/pages/resource/list',
  [USAGE.WITHDRAWALS]: '/pages/mine/station/idols',
  [USAGE.RESOURCE]: '/pages/resource/list',
  [USAGE.CUSTOM]: '/pages/market/customize',
  [USAGE.SKILL]: '/pages/skill/index',
  [USAGE.STATION]: '/pages/index/kmall',
  [USAGE.MARKET]: '/pages/market/list',
  [USAGE.MALL]: '/pages/mall/list',
  [USAGE.CHARITY]: '/pages/benefit/index',
}

/** Page for withdrawal cards if the user may not withdraw money of a station. */
export const OWN_WALLET = '/pages/mine/wallet'
