import { priceText } from '@/libs/core/money'
import type { CardTerms, OwnedCard } from '@/state/squareRecord'

/** Texts about the value and the conditions of discount cards. */

/** Returns why a card can't be used for an amount at the given time (in seconds), if so. */
export function cardObstacle(
  { expire, lamount }: Pick<OwnedCard, 'expire' | 'lamount'>,
  price: number,
  time: number,
): '已过期' | '不可用' | undefined {
  if (expire < time) return '已过期'
  return lamount > price ? '不可用' : undefined
}

/** Returns the discount of a card. Items have none. */
export function cardValue({ ostype, ratio }: Pick<OwnedCard, 'ostype' | 'ratio'>): string {
  if (ostype === 2) return `抵扣${ratio}%`
  return ostype === 1 ? `减免${priceText(ratio)}` : ''
}

/**
 * Returns the conditions of a card, starting with where it can be used. `areas` has the names of the usage areas, and may
 * still be loading.
 */
export function cardTerms(
  { ustype, lamount, mamount }: CardTerms,
  areas: Record<number, string> = {},
  everywhere = '通用',
): string[] {
  return [
    ustype ? `仅限${areas[ustype] ?? '指定场景'}使用` : everywhere,
    lamount > 0 ? `满${lamount}元可用` : '',
    mamount > 0 ? `最多可抵扣${mamount}元` : '',
  ].filter(Boolean)
}
