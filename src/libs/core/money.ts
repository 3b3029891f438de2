/** Money is reckoned in whole cents, so that no sum is off by a rounding of binary fractions. */

export type Amount = number | string

/**
 * Cents of an amount in yuan, halves rounded up. The decimal digits are read, not the binary number
 * beside them: 1.005 is 101 cents.
 */
export function toCents(value: Amount): number {
  const number = typeof value === 'string' ? parseFloat(value) : value
  if (!Number.isFinite(number)) throw 'function:changeTwoDecimal->parameter error'
  // Fifteen digits are what a number holds for certain; the rest is noise (0.1 + 0.2).
  const digits = Number(number.toPrecision(15))
  const [mantissa, exponent = '0'] = String(digits).split('e')
  return Math.round(Number(`${mantissa}e${Number(exponent) + 2}`))
}

/** An amount that did not come. What is reckoned with it is `NaN`, and shown as not known. */
const isMissing = (value?: Amount | null): value is undefined | null =>
  value == null || value === '' || Number.isNaN(value)

/** Adds amounts in yuan, texts included. */
export const addMoney = (...amounts: Amount[]): number =>
  amounts.reduce((sum: number, amount) => sum + (isMissing(amount) ? NaN : toCents(amount)), 0) /
  100

/** A price so many times. */
export const timesMoney = (price: Amount, count: number): number =>
  isMissing(price) ? NaN : Math.round(toCents(price) * count) / 100

/** Sets thousands apart: 12,345.60. The browser's own way costs a slow phone 30 ms for the first sum alone. */
function setApart(digits: string): string {
  const [whole, ...fraction] = digits.split('.')
  return [whole!.replace(/\B(?=(\d{3})+$)/g, ','), ...fraction].join('.')
}

/**
 * Money as people read it, ¥4,800 or ¥0.50: whole sums have no cents. Screens show it with `PriceText`.
 * What is sent or typed is written by `formatPrice`.
 */
export function priceText(value?: Amount | null): string {
  if (isMissing(value)) return '¥--'
  const cents = toCents(value)
  const sum = Math.abs(cents / 100).toFixed(cents % 100 ? 2 : 0)
  return `${cents < 0 ? '-' : ''}¥${setApart(sum)}`
}

/** Coins as people read them: 2,486. */
export const coinText = (coins?: Amount | null): string =>
  isMissing(coins) ? '--' : setApart(String(Number(coins)))

/** Rounds to cents and writes at least so many decimals. One that did not come is written as such. */
export function formatPrice(value?: Amount | null, decimals = 2): string {
  if (isMissing(value)) return '--'
  const text = String(toCents(value) / 100)
  const [whole, fraction = ''] = text.split('.')
  return `${whole}.${fraction.padEnd(decimals, '0')}`
}

export interface DiscountCard {
  id: number
  /** 1 takes off a fixed amount, 2 a percentage. */
  ostype: number
  /** The amount in yuan, or the percentage. */
  ratio: number
  /** The most that a percentage takes off; 0.01 or less sets no limit. */
  mamount?: number
}

/** What a card takes off an amount, never more than the amount itself. */
export function cardDeduction(amount: Amount, card?: DiscountCard | null): number {
  if (!card?.id) return 0
  const price = Number(amount)
  return Math.min(price, card.ostype === 2 ? percentage(price, card) : fixed(card))
}

/** What is left to pay when a card has been taken off. It never makes a payment free. */
export const amountDue = (price: Amount, card?: DiscountCard | null): number =>
  Math.max(addMoney(price, -cardDeduction(price, card)), 0.01)

const fixed = (card: DiscountCard) => (card.ostype === 1 ? Number(card.ratio) : 0)

function percentage(price: number, { ratio, mamount = 0 }: DiscountCard): number {
  const off = (Math.min(ratio, 100) / 100) * price
  return mamount > 0.01 ? Math.min(off, mamount) : off
}
