import { shortNumber } from '@/libs/core/shortNumber'

/** What the charts of the app show, and how they write numbers. The drawing itself is in `charts`. */

export interface ChartSeries {
  name: string
  /** A value for each category; a slice of a pie has one. */
  data: number | readonly number[]
  color?: string
  /** Its values are yuan and written as prices. */
  money?: boolean
  /** Its large values are shortened. */
  short?: boolean
}

export interface ChartData {
  /** Labels along the axis, or the corners of a radar. A pie has none. */
  categories?: readonly string[]
  series: readonly ChartSeries[]
  legend?: { show: boolean }
}

/** How the value axis counts: in yuan, or as plain numbers. */
export type AxisUnit = 'yuan' | 'number'

export interface ChartSettings {
  chartType?: 'column' | 'line' | 'pie' | 'radar'
  opts: ChartData
  unit?: AxisUnit
  /** How many categories show at once (6 columns, 5 points of a line); a finger moves the others in. */
  visible?: number
  /** Starts at the last categories. */
  latest?: boolean
  /** Turns the labels of the categories, for long ones. */
  rotate?: boolean
  /** The columns of a category stand one inside the other: the part in its whole, which comes first. */
  nested?: boolean
  /** Shows no bar that tells where the shown categories stand. */
  noBar?: boolean
}

const COLORS = ['#ffd300', '#718ec9', '#56c391', '#f58139', '#9b6eb1', '#73bce1']

/** The colour of a series, in the chart and in its legend. */
export const seriesColor = ({ series }: ChartData, index: number): string =>
  series[index]!.color ?? COLORS[index % COLORS.length]!

/** The end of an axis that has room for a value, and the distance of its about five marks. */
export function axisScale(highest: number): { max: number; interval: number } {
  const rough = highest / 5 || 1
  const power = 10 ** Math.floor(Math.log10(rough))
  const interval = [1, 2, 5, 10].find((step) => step * power >= rough)! * power
  return { max: Math.ceil(highest / interval) * interval || interval, interval }
}

/** The label of a value on the axis. */
export function axisLabel(value: number, unit: AxisUnit): string {
  const label = shortNumber(value)
  return unit === 'yuan' && /\d$/.test(label) ? `${label}元` : label
}
