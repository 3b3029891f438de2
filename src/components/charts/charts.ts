import { BarChart, LineChart, PieChart, RadarChart } from 'echarts/charts'
import type {
  BarSeriesOption,
  LineSeriesOption,
  PieSeriesOption,
  RadarSeriesOption,
} from 'echarts/charts'
import {
  DataZoomComponent,
  GridComponent,
  RadarComponent,
  TooltipComponent,
} from 'echarts/components'
import type {
  DataZoomComponentOption,
  GridComponentOption,
  RadarComponentOption,
  TooltipComponentOption,
} from 'echarts/components'
import { format, init, use, type ComposeOption, type ECharts } from 'echarts/core'
import { LabelLayout } from 'echarts/features'
import { SVGRenderer } from 'echarts/renderers'
import { priceText, shortNumber, toCents } from '@/libs/core'
import {
  axisLabel,
  axisScale,
  seriesColor,
  type ChartSeries,
  type ChartSettings,
} from './chartData'

/** Draws charts. It is large and is loaded when the first chart shows. */
use([
  BarChart,
  DataZoomComponent,
  GridComponent,
  LabelLayout,
  LineChart,
  PieChart,
  RadarChart,
  RadarComponent,
  SVGRenderer,
  TooltipComponent,
])

type Option = ComposeOption<
  | BarSeriesOption
  | DataZoomComponentOption
  | GridComponentOption
  | LineSeriesOption
  | PieSeriesOption
  | RadarComponentOption
  | RadarSeriesOption
  | TooltipComponentOption
>

const INK = '#54545d'
const QUIET = '#6b6b76'
const FONT = { fontSize: 11, color: QUIET }
const DASHES = { show: true, lineStyle: { color: '#ccc', type: [8, 8] as number[] } }

const listOf = ({ data }: ChartSeries) => (typeof data === 'number' ? [data] : [...data])

/** Writes a value of a series; those of an axis in yuan are all money. */
const writer =
  ({ unit }: ChartSettings, { short, money = unit === 'yuan' }: ChartSeries) =>
  (value: unknown) => {
    if (short) return shortNumber(Number(value))
    return money ? priceText(Number(value)) : String(toCents(Number(value)) / 100)
  }

/** More categories than these are drawn only as they come into sight. */
const MANY = 60

/** A window over the categories, which a finger moves, and a bar that shows where it stands. */
function scrolling(
  { opts, latest, noBar }: ChartSettings,
  visible: number,
): DataZoomComponentOption[] {
  const count = opts.categories?.length ?? 0
  if (count <= visible) return []
  const startValue = latest ? count - visible : 0
  const endValue = startValue + visible - 1
  const filterMode = count > MANY ? 'filter' : 'none'
  const place = { startValue, endValue, zoomLock: true, filterMode } as const
  const finger = { ...place, preventDefaultMouseMove: false, zoomOnMouseWheel: false } as const
  if (noBar) return [{ type: 'inside', ...finger }]
  return [
    { type: 'inside', ...finger },
    {
      type: 'slider',
      ...place,
      height: 4,
      bottom: 4,
      borderColor: 'transparent',
      backgroundColor: '#eeeef1',
      fillerColor: '#cfcfd6',
      showDataShadow: false,
      showDetail: false,
      brushSelect: false,
      handleSize: 0,
      moveHandleSize: 0,
    },
  ]
}

/** The longest name under a column, which breaks into lines. */
const LONGEST = 14
const NARROW = 34
const short = (name: string) => (name.length > LONGEST ? `${name.slice(0, LONGEST - 1)}…` : name)

/** Free at the right of the last category. */
const RIGHT = 8

/** Columns and lines: categories below, values at the left. */
function onAxes(settings: ChartSettings, chart: ECharts): Option {
  const { chartType, opts, unit = 'number', rotate, nested } = settings
  const isLine = chartType === 'line'
  const { visible = isLine ? 5 : 6 } = settings
  const width = chart.getWidth()
  const shown = Math.min(visible, opts.categories?.length || 1)
  const dataZoom = scrolling(settings, visible)
  // Few and small values must not fill the whole height.
  const highest = Math.max(isLine ? 10 : 0, ...opts.series.flatMap(listOf))
  const room = (width - 50) / shown - 4
  /** A long course at a glance: what it has come to is told, and the way there by a touch. */
  const isDense = isLine && !dataZoom.length && room < NARROW
  /** Where several lines run, those at the ground say nothing. */
  const isTold = (value: number, at: number) =>
    isDense ? at === shown - 1 : !isLine || opts.series.length < 2 || value !== 0
  /** Of labels that would cover each other the one at the larger point stays: that of the highest value. */
  const pointSize = (value: unknown, { dataIndex }: { dataIndex: number }) =>
    opts.series.every((series) => Number(value) >= (listOf(series)[dataIndex] ?? 0)) ? 7 : 6
  /** Where the axis stands, once its labels have their room; a single category is far from it. */
  function axisX() {
    if (shown === 1) return 0
    const [first, second] = [0, 1].map((place) => chart.convertToPixel({ xAxisIndex: 0 }, place))
    return width - RIGHT - shown * (second! - first!)
  }
  return {
    grid: {
      top: 24,
      left: 0,
      right: RIGHT,
      bottom: dataZoom.length > 1 ? 14 : 0,
      // The labels of the axes lie within, too.
      outerBoundsMode: 'same',
      outerBoundsContain: 'axisLabel',
    },
    dataZoom,
    xAxis: {
      type: 'category',
      data: [...(opts.categories ?? [])],
      axisLabel: {
        ...FONT,
        interval: isDense ? 'auto' : 0,
        lineHeight: 14,
        // Names break into lines; where there is no room even for a date, some are left out.
        ...(rotate || room < NARROW
          ? { rotate: rotate ? 45 : 0, hideOverlap: true }
          : { width: room, overflow: 'break', formatter: short }),
      },
      axisTick: { show: false },
      axisLine: { lineStyle: { color: '#ccc' } },
      splitLine: isLine ? DASHES : { show: false },
    },
    yAxis: {
      type: 'value',
      // It stays as it is while the categories move.
      ...axisScale(highest),
      axisLabel: { ...FONT, formatter: (value: number) => axisLabel(value, unit) },
      splitLine: isLine ? DASHES : { lineStyle: { color: '#eeeef1' } },
    },
    tooltip: {
      trigger: 'axis',
      // What stands in the box is HTML; names are texts of people.
      formatter: (items) =>
        [items]
          .flat()
          .map(({ name, seriesIndex = 0, value }) => {
            const series = opts.series[seriesIndex]!
            const text = `${series.name}:${writer(settings, series)(value)}`
            return format.encodeHTML(name ? `${name} ${text}` : text)
          })
          .join('<br>'),
    },
    series: opts.series.map((series, index) => {
      const write = writer(settings, series)
      const shared = {
        name: series.name,
        data: listOf(series),
        itemStyle: { color: seriesColor(opts, index) },
        label: {
          ...FONT,
          show: true,
          formatter: ({ value, dataIndex }: { value: unknown; dataIndex: number }) =>
            isTold(Number(value), dataIndex) ? write(value) : '',
          // The lines run under them.
          ...(isLine && { textBorderColor: '#fff', textBorderWidth: 3 }),
          ...(isDense && { align: 'right' as const }),
        },
        // A long one over the first category must not run into the axis.
        labelLayout: ({ labelRect }: { labelRect: { x: number } }) => ({
          hideOverlap: true,
          dx: Math.max(0, axisX() + 2 - labelRect.x),
        }),
      }
      return isLine
        ? {
            type: 'line',
            smooth: true,
            symbol: 'circle',
            symbolSize: isDense ? 2 : pointSize,
            showAllSymbol: true,
            ...shared,
          }
        : {
            type: 'bar',
            barMaxWidth: 40,
            ...shared,
            label: { ...shared.label, position: 'top' },
            ...(nested && inside(settings, index)),
          }
    }),
  }
}

/** A column inside the first one: the edge of that shows around it. */
function inside({ opts }: ChartSettings, index: number): BarSeriesOption {
  if (!index) return { barWidth: 20, barGap: '-100%' }
  return {
    barWidth: 20,
    itemStyle: {
      color: seriesColor(opts, index),
      borderColor: seriesColor(opts, 0),
      borderWidth: 3,
    },
    label: { show: false },
  }
}

function pie(settings: ChartSettings): Option {
  const { series } = settings.opts
  const slice = (index: number) => {
    const { name, data } = series[index]!
    return `${name}:${writer(settings, series[index]!)(data)}`
  }
  return {
    tooltip: {
      trigger: 'item',
      formatter: (item) => format.encodeHTML(slice([item].flat()[0]!.dataIndex)),
    },
    series: {
      type: 'pie',
      radius: '62%',
      center: ['50%', '44%'],
      label: { fontSize: 11, color: INK, formatter: '{d}%' },
      labelLine: { length: 8, length2: 7 },
      data: series.map((slice, index) => ({
        name: slice.name,
        value: listOf(slice)[0],
        itemStyle: { color: seriesColor(settings.opts, index) },
      })),
    },
  }
}

function radar(settings: ChartSettings): Option {
  const { opts } = settings
  return {
    radar: {
      // Beside its name a figure lies on no other, however low all of them are.
      indicator: (opts.categories ?? []).map((name, index) => ({
        name: [
          name,
          ...opts.series.map((series) => writer(settings, series)(listOf(series)[index])),
        ].join('\n'),
        max: 100,
      })),
      splitNumber: 1,
      center: ['50%', '58%'],
      radius: '72%',
      axisName: { fontSize: 12, lineHeight: 17, color: INK },
      axisNameGap: 8,
      splitArea: { show: false },
      axisLine: { lineStyle: { color: '#ccc' } },
      splitLine: { lineStyle: { color: '#ccc' } },
    },
    series: {
      type: 'radar',
      data: opts.series.map((series, index) => ({
        name: series.name,
        value: listOf(series),
        itemStyle: { color: seriesColor(opts, index) },
        areaStyle: { opacity: 0.7 },
      })),
    },
  }
}

function optionOf(given: ChartSettings, chart: ECharts): Option {
  const { chartType = 'column' } = given
  const settings = { ...given, unit: given.unit ?? (chartType === 'column' ? 'yuan' : 'number') }
  const kind = { column: onAxes, line: onAxes, pie, radar }[chartType](settings, chart)
  return {
    backgroundColor: '#fff',
    ...kind,
    tooltip: { confine: true, textStyle: { fontSize: 12 }, ...kind.tooltip },
  }
}

/** Puts a chart into an element. */
export function createChart(element: HTMLElement) {
  const chart = init(element)
  let drawn: ChartSettings | undefined
  const draw = (settings: ChartSettings) => {
    drawn = settings
    chart.setOption(optionOf(settings, chart), { notMerge: true })
  }
  return {
    draw,
    fit() {
      chart.resize()
      if (drawn) draw(drawn)
    },
    end: () => chart.dispose(),
  }
}
