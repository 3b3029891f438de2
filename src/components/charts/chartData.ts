import { shortNumber } from '@/libs/core/shortNumber'

/** Data types and number formats of the charts. `charts.ts` does the drawing. */

export interface ChartSeries {
  name: string
  /** One value per category. A slice of a pie has a single value. */
  data: number | readonly number[]
  color?: string
  /** Values are in yuan and are shown as prices. */
  money?: boolean
  /** Shortens large values. */
  short?: boolean
}

export interface ChartData {
  /** Labels along the axis, or at the corners of a radar. A pie has none. */
  categories?: readonly string[]
  series: readonly ChartSeries[]
  legend?: { show: boolean }
}

/** Unit of the value axis: yuan or plain numbers. */
export type AxisUnit = 'yuan' | 'number'

export interface ChartSettings {
  chartType?: 'column' | 'line' | 'pie' | 'radar'
  opts: ChartData
  unit?: AxisUnit
  /**
   * Number of categories visible at once (default: 6 columns, 5 points of a line). The user can swipe to the others.
   */
  visible?: number
  /** Shows the last categories first. */
  latest?: boolean
  /** Rotates the category labels, for long ones. */
  rotate?: boolean
  /** Draws the columns of a category inside each other. The first series is the whole, the others are its parts. */
  nested?: boolean
  /** Hides the scroll bar under the chart. */
  noBar?: boolean
}

const COLORS = ['#ffd300', '#718ec9', '#56c391', '#f58139', '#9b6eb1', '#73bce1']

/** Returns the colour of a series, for the chart and its legend. */
export const seriesColor = ({ series }: ChartData, index: number): string =>
  series[index]!.color ?? COLORS[index % COLORS.length]!

/** Returns the end of an axis that has room for the highest value, and an interval that gives about five marks. */
export function axisScale(highest: number): { max: number; interval: number } {
  const rough = highest / 5 || 1
  const power = 10 ** Math.floor(Math.log10(rough))
  const interval = [1, 2, 5, 10].find((step) => step * power >= rough)! * power
  return { max: Math.ceil(highest / interval) * interval || interval, interval }
}

/** Formats a value for its label on the axis. */
export function axisLabel(value: number, unit: AxisUnit): string {
  const label = shortNumber(value)
  return unit === 'yuan' && /\d$/.test(label) ? `${label}元` : label
}
