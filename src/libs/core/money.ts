/** Calculates money in whole cents, which avoids the rounding errors of binary fractions. */

export type Amount = number | string

/**
 * Converts yuan to cents and rounds halves up. It rounds the decimal digits, not the binary number: 1.005 becomes 101
 * cents.
 */
export function toCents(value: Amount): number {
  const number = typeof value === 'string' ? parseFloat(value) : value
  if (!Number.isFinite(number)) throw 'function:changeTwoDecimal->parameter error'
  // A number is exact to 15 digits. Further digits are rounding errors, as in 0.1 + 0.2.
  const digits = Number(number.toPrecision(15))
  const [mantissa, exponent = '0'] = String(digits).split('e')
  return Math.round(Number(`${mantissa}e${Number(exponent) + 2}`))
}

/**
 * Whether the response lacked an amount, or the user has typed no digit of it yet, as in `.` or `-`. Calculations with
 * it give `NaN`, which is shown as "--".
 */
const isMissing = (value?: Amount | null): value is undefined | null =>
  value == null || Number.isNaN(value) || /^-?\.?$/.test(String(value))

/** Adds amounts in yuan. They can be numbers or texts. */
export const addMoney = (...amounts: Amount[]): number =>
  amounts.reduce((sum: number, amount) => sum + (isMissing(amount) ? NaN : toCents(amount)), 0) /
  100

/** Multiplies a price in yuan. */
export const timesMoney = (price: Amount, count: number): number =>
  isMissing(price) ? NaN : Math.round(toCents(price) * count) / 100

/** Adds thousands separators: 12,345.60. `Intl` needs 30 ms for the first number on a slow phone. */
function setApart(digits: string): string {
  const [whole, ...fraction] = digits.split('.')
  return [whole!.replace(/\B(?=(\d{3})+$)/g, ','), ...fraction].join('.')
}

/**
 * Formats money for display: ¥4,800 or ¥0.50. Whole amounts have no cents. Templates use `PriceText`. For requests and
 * form fields, use `formatPrice`.
 */
export function priceText(value?: Amount | null): string {
  if (isMissing(value)) return '¥--'
  const cents = toCents(value)
  const sum = Math.abs(cents / 100).toFixed(cents % 100 ? 2 : 0)
  return `${cents < 0 ? '-' : ''}¥${setApart(sum)}`
}

/** Formats coins for display: 2,486. */
export const coinText = (coins?: Amount | null): string =>
  isMissing(coins) ? '--' : setApart(String(Number(coins)))

/** Rounds an amount to cents and writes it with two decimals. A missing amount becomes "--". */
export const formatPrice = (value?: Amount | null): string =>
  isMissing(value) ? '--' : (toCents(value) / 100).toFixed(2)

export interface DiscountCard {
  id: number
  /** 1 deducts a fixed amount, 2 a percentage. */
  ostype: number
  /** Amount in yuan, or percentage. */
  ratio: number
  /** Maximum deduction of a percentage card, in yuan. 0.01 or less means no limit. */
  mamount?: number
}

/** Returns the deduction of a card, which never exceeds the amount itself. */
export function cardDeduction(amount: Amount, card?: DiscountCard | null): number {
  if (!card?.id) return 0
  const price = Number(amount)
  return Math.min(price, card.ostype === 2 ? percentage(price, card) : fixed(card))
}

/** Returns the amount to pay after a card's deduction. At least one cent remains. */
export const amountDue = (price: Amount, card?: DiscountCard | null): number =>
  Math.max(addMoney(price, -cardDeduction(price, card)), 0.01)

const fixed = (card: DiscountCard) => (card.ostype === 1 ? card.ratio : 0)

function percentage(price: number, { ratio, mamount = 0 }: DiscountCard): number {
  const off = (Math.min(ratio, 100) / 100) * price
  return mamount > 0.01 ? Math.min(off, mamount) : off
}
