import { formatPrice } from './money'

/** Large numbers are written in tens of thousands and hundreds of millions, in the way of their place. */
interface Form {
  /** Above which number it counts in which unit, the largest first. */
  steps: readonly (readonly [above: number, unit: number, name: string])[]
  decimals: number
  /** Leaves out zeros at the end. */
  brief?: true
  /** Writes what is not shortened; else it stays as it is. */
  small?: (value: number) => string
}

const WAN = 10_000
const YI = 100_000_000
const BOTH = [
  [10 * YI, YI, '亿'],
  [100_000, WAN, '万'],
] as const

const FORMS = {
  /** Likes and comments: 1.2万, 3万. */
  count: { steps: [[9_999, WAN, '万']], decimals: 1, brief: true },
  /** Readers of an article: 1.2万, 3.0万. */
  readers: { steps: [[9_999, WAN, '万']], decimals: 1 },
  /** What fans of a star buy, in lists of stars: 12.35w+. */
  power: { steps: [[9_999, WAN, 'w+']], decimals: 2 },
  /** The same over months: 12.35w. */
  average: { steps: [[100_000, WAN, 'w']], decimals: 2 },
  /** Yuan that came together: 1.23w, 5000.00. */
  support: { steps: [[9_999, WAN, 'w']], decimals: 2, small: formatPrice },
  /** A point of a chart: 15.00亿, 12.35万, 875. */
  point: { steps: BOTH, decimals: 2, small: (value) => String(Math.round(value)) },
  /** What the points of a chart come to on average; nothing is a dash. */
  mean: { steps: BOTH, decimals: 2, small: (value) => (value ? formatPrice(value) : '-') },
  /** Along the axis of a chart, where 12.5万 may follow 10万, and 0.4 follow 0.2. */
  axis: { steps: BOTH, decimals: 4, brief: true, small: mark },
  /** … of the album boards. */
  albumAxis: { steps: [[100_000, WAN, 'w']], decimals: 4, brief: true, small: mark },
} satisfies Record<string, Form>

export type NumberForm = keyof typeof FORMS

function mark(value: number): string {
  return String(value < 10 ? Number(value.toFixed(2)) : Math.round(value))
}

export function shortNumber(value: number | null | undefined, form: NumberForm = 'count'): string {
  const number = Number(value) || 0
  const { steps, decimals, brief, small = String }: Form = FORMS[form]
  const step = steps.find(([above]) => number > above)
  if (!step) return small(number)
  const [, unit, name] = step
  const parts = 10 ** decimals
  const rounded = Math.round(number / (unit / parts)) / parts
  return (brief ? String(rounded) : rounded.toFixed(decimals)) + name
}
