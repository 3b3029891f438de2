import { deduction, type DiscountCard } from '@/libs/core/money'
import { refuse } from './area'
import { seconds } from './clock'
import { art, nextId, records } from './db'

/** Where a discount card can be used; 0 is everywhere. */
export const USAGE = {
  0: '全场',
  1: '提现手续费',
  2: '应援资源',
  3: '周边定制',
  4: '技能',
  5: 'Kiv货站',
  6: '二手集市',
  7: '官方商城',
  8: '公益',
} as const
export type Usage = keyof typeof USAGE

/** A discount card that a user holds. */
export interface HeldCard extends DiscountCard {
  userid: number
  name: string
  icon: string
  ustype: Usage
  /** The least amount on which it can be used. */
  lamount: number
  mamount: number
  /** End of validity, in seconds. */
  expire: number
  isuse: 0 | 1
  /** The order that holds the card until it is paid or deleted. */
  orderid?: number
}

const DAY = 86400

type Terms = Partial<Pick<HeldCard, 'ustype' | 'lamount' | 'mamount'>> & { days?: number }

/** Gives a user a new card: a fixed amount off (1) or a percentage (2). */
export function giveCard(
  userid: number,
  name: string,
  ostype: 1 | 2,
  ratio: number,
  { ustype = 0, lamount = 0, mamount = 0, days = 30 }: Terms = {},
): HeldCard {
  return {
    id: nextId('card', 7001),
    userid,
    name,
    icon: art(ostype === 1 ? 'wrapped-gift' : 'ticket', '300x180'),
    ostype,
    ratio,
    ustype,
    lamount,
    mamount,
    expire: seconds() + days * DAY,
    isuse: 0,
  }
}

const FAN = 10086201
export const cards = records(() => ({
  held: [
    giveCard(FAN, '十元代金卡', 1, 10, { lamount: 50 }),
    giveCard(FAN, '应援八折卡', 2, 20, { ustype: 2, mamount: 100 }),
    giveCard(FAN, '商城九折卡', 2, 10, { ustype: 7 }),
    giveCard(FAN, '过期的五元卡', 1, 5, { days: -1 }),
  ],
}))

/** The cards of a user that are free, for a usage area. */
export function freeCards(userid: number, usage: Usage): HeldCard[] {
  return cards.held.filter(
    (card) =>
      card.userid === userid &&
      !card.isuse &&
      !card.orderid &&
      (!usage || !card.ustype || card.ustype === usage),
  )
}

/** Takes a card off an amount and holds it for an order; refuses one that can't be used here. */
export function reserveCard(
  id: number,
  {
    userid,
    usage,
    amount,
    orderid,
  }: { userid: number; usage: Usage; amount: number; orderid: number },
): number {
  if (!id) return 0
  const card = freeCards(userid, usage).find((held) => held.id === id)
  if (!card) refuse('该技能卡无法使用')
  if (card.expire < seconds()) refuse('该技能卡已过期')
  if (card.lamount > amount) refuse(`满${card.lamount}元可用`)
  card.orderid = orderid
  return deduction(amount, card)
}

/** The order is paid: its card is used up. */
export function useUpCard(orderid: number) {
  const card = cards.held.find((held) => held.orderid === orderid)
  if (card) card.isuse = 1
}

/** The order is gone: its card can be used again. */
export function releaseCard(orderid: number) {
  const card = cards.held.find((held) => held.orderid === orderid && !held.isuse)
  if (card) card.orderid = undefined
}
