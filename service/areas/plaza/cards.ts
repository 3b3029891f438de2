import { cardObstacle } from '@/areas/plaza/cards'
import { DAY } from '@/libs/core/dates'
import { cardDeduction } from '@/libs/core/money'
import {
  USAGE,
  type CardTerms,
  type ItemKind,
  type OwnedCard,
  type Usage,
} from '@/state/squareRecord'
import { refuse } from '../../core/area'
import { daysBack, seconds } from '../../core/clock'
import { art, idOf, nextId, records } from '../../core/db'
import { sendParcel } from '../../core/parcels'
import { labelOf, sampleAddress } from '../user/addresses'

/** Displayed names of the areas in which discount cards are valid. */
export const USAGE_NAMES: Record<Usage, string> = {
  [USAGE.EVERYWHERE]: '全场',
  [USAGE.WITHDRAWALS]: '提现手续费',
  [USAGE.RESOURCE]: '应援资源',
  [USAGE.CUSTOM]: '周边定制',
  [USAGE.SKILL]: '技能',
  [USAGE.STATION]: 'Kiv货站',
  [USAGE.MARKET]: '二手集市',
  [USAGE.MALL]: '官方商城',
  [USAGE.CHARITY]: '公益',
}

/** Pictures of the cards, by area. */
const FACES = [
  'wrapped-gift',
  'money-bag',
  'megaphone',
  't-shirt',
  'artist-palette',
  'package',
  'teddy-bear',
  'light-bulb',
  'yellow-heart',
]

/** A card or a physical item before it is given to a user. */
export interface Gift extends CardTerms {
  name: string
  icon: string
  ostype: ItemKind
  /** Discount in yuan or in percent. */
  ratio: number
  /** Validity in days. */
  expire: number
}

/** A card for a fixed discount (1) or a percentage (2). */
export const discountCard = (
  name: string,
  ostype: 1 | 2,
  ratio: number,
  terms: Partial<CardTerms & { ustype: Usage; expire: number }> = {},
): Gift => ({
  name,
  icon: art(FACES[terms.ustype ?? 0]!, '300x180'),
  ostype,
  ratio,
  ustype: 0,
  lamount: 0,
  mamount: 0,
  expire: 30,
  ...terms,
})

/** A physical item, which is shipped to its owner. */
export const thing = (name: string, icon: string): Gift => ({
  name,
  icon,
  ostype: 4,
  ratio: 0,
  ustype: 0,
  lamount: 0,
  mamount: 0,
  expire: 90,
})

/** The order or withdrawal that a card is used for. */
export type CardUse = `${'order' | 'withdrawal'}/${number}`

export interface HeldCard extends OwnedCard {
  userid: number
  /** The pending payment that reserves the card. If it fails, the card becomes usable again. */
  heldBy?: CardUse
  /** The plaza item that the user exchanged coins for. Not set for prizes. */
  vcardid?: number
  stime: number
}

const held = (userid: number, gift: Gift): HeldCard => ({
  id: nextId('card', 7001),
  userid,
  name: gift.name,
  icon: gift.icon,
  ostype: gift.ostype,
  ratio: gift.ratio,
  ustype: gift.ustype,
  lamount: gift.lamount,
  mamount: gift.mamount,
  expire: seconds() + gift.expire * DAY,
  stime: seconds(),
  isuse: 0,
  site: 'Kiv币广场',
})

const [FAN, FRIEND, STATION_HEAD] = [idOf('小满'), idOf('一只栗子'), idOf('林夏应援站')]
const PAYOUT_CARD = discountCard('提现手续费五折卡', 2, 50, { ustype: USAGE.WITHDRAWALS })

/** Sample item that a fan has exchanged three times: without an address, waiting for shipment, and shipped. */
export const POSTCARD = thing('林夏生日明信片', art('love-letter', '600x400'))
export const POSTCARD_ID = 911

function postcards(): HeldCard[] {
  const address = labelOf(sampleAddress(FRIEND, 403))
  const trackno = 'SF1390027716045'
  const logistics = { express: sendParcel('shunfeng', trackno, seconds() - 2 * DAY), trackno }
  return [{}, { address }, { address, logistics }].map((attchs, index) => ({
    ...held(FRIEND, POSTCARD),
    vcardid: POSTCARD_ID,
    attchs,
    stime: daysBack(index * 2 + 1, index + 1),
  }))
}

export const cards = records(() => ({
  held: [
    discountCard('十元代金卡', 1, 10, { lamount: 50, expire: 3 }),
    discountCard('应援八折卡', 2, 20, { ustype: USAGE.RESOURCE, mamount: 100 }),
    discountCard('商城九折卡', 2, 10, { ustype: USAGE.MALL }),
    PAYOUT_CARD,
    discountCard('过期的五元卡', 1, 5, { expire: -1 }),
  ]
    .map((card) => held(FAN, card))
    .concat(held(STATION_HEAD, PAYOUT_CARD), postcards()),
}))

/** Gives a user a prize, or the plaza item that they exchanged coins for. */
export function give(userid: number, gift: Gift, vcardid?: number) {
  cards.held.unshift({ ...held(userid, gift), vcardid })
}

let giveUp: (use: CardUse) => (() => void) | undefined = () => undefined

/**
 * Registers how to cancel the unpaid order that reserves a card. `find` returns `undefined` if the card can't be taken
 * back. As long as it can, the user may choose the card for another payment.
 */
export const onHeldCards = (find: typeof giveUp) => void (giveUp = find)

/** A card that is only reserved by an unpaid order counts as unused. */
export const isFree = ({ isuse, heldBy }: HeldCard): boolean =>
  !isuse || (!!heldBy && !!giveUp(heldBy))

/** A user's unused discount cards for an area. May include expired ones. */
export const freeCards = (userid: number, usage: number): HeldCard[] =>
  cards.held.filter(
    (card) =>
      card.userid === userid &&
      card.ostype !== 4 &&
      isFree(card) &&
      (!card.ustype || card.ustype === usage),
  )

/** Number of cards that a user can use in an area now. Without an amount, minimum amounts are ignored. */
export const countUsable = (userid: number, usage: number, amount = Infinity): number =>
  freeCards(userid, usage).filter((card) => !cardObstacle(card, amount, seconds())).length

interface Payment {
  userid: number
  usage: Usage
  amount: number
}

/** Returns the discount of a card on an amount, or refuses a card that can't be used for it. */
export function deductionBy(id: number, { userid, usage, amount }: Payment): number {
  if (!id) return 0
  const card = freeCards(userid, usage).find((free) => free.id === id) ?? refuse('该技能卡无法使用')
  const obstacle = cardObstacle(card, amount, seconds())
  return obstacle ? refuse(`该技能卡${obstacle}`) : cardDeduction(amount, card)
}

/**
 * Reserves a card for a payment. Cancels the unpaid order that reserved it before, so that the card can't be used
 * twice.
 */
export function holdCard(id: number, use: CardUse) {
  const card = cards.held.find((row) => row.id === id)
  if (card?.heldBy) giveUp(card.heldBy)?.()
  if (card) Object.assign(card, { isuse: 1, heldBy: use })
}

/** Reserves a card for a payment and returns its discount. */
export function reserveCard(id: number, { use, ...payment }: Payment & { use: CardUse }): number {
  const off = deductionBy(id, payment)
  holdCard(id, use)
  return off
}

const heldFor = (use: CardUse) => cards.held.find(({ heldBy }) => heldBy === use)

/** Uses up the card of an order or withdrawal that has been paid. */
export function useUpCard(use: CardUse) {
  const card = heldFor(use)
  if (card) card.heldBy = undefined
}

/** Makes the card of a failed or cancelled payment usable again. */
export function releaseCard(use: CardUse) {
  const card = heldFor(use)
  if (card) Object.assign(card, { isuse: 0, heldBy: undefined })
}
