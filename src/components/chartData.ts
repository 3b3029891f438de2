/** What the charts of the app show, and how they write numbers. The drawing itself is in `charts`. */

export interface ChartSeries {
  name: string
  /** A value for each category; a slice of a pie has one. */
  data: number | readonly number[]
  color?: string
  /** Its values are yuan and written as prices. */
  money?: boolean
}

export interface ChartData {
  /** Labels along the axis, or the corners of a radar. A pie has none. */
  categories?: readonly string[]
  series: readonly ChartSeries[]
  legend?: { show: boolean }
}

/** How the value axis counts: in yuan, as plain numbers, or in the short form of the album boards. */
export type AxisUnit = 'yuan' | 'number' | 'album'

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
}

const WAN = 10_000
const YI = 100_000_000

/** The label of a value on the axis; from 100,000 on it is shortened. */
export function axisLabel(value: number, unit: AxisUnit): string {
  const whole = Math.round(value)
  if (value > 100_000) {
    if (unit === 'album') return `${whole / WAN}w`
    return value > 10 * YI ? `${whole / YI}亿` : `${whole / WAN}万`
  }
  return unit === 'yuan' ? `${whole}元` : `${whole}`
}
