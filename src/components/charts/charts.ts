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

/** Draws charts with ECharts. This module is large, so it is only loaded with the first chart. */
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

/** Returns the formatter for the values of a series. On an axis in yuan all values are prices by default. */
const writer =
  ({ unit }: ChartSettings, { short, money = unit === 'yuan' }: ChartSeries) =>
  (value: unknown) => {
    if (short) return shortNumber(Number(value))
    return money ? priceText(Number(value)) : String(toCents(Number(value)) / 100)
  }

/** With more categories than this, only the visible ones are drawn. */
const MANY = 60

/** Returns the settings for scrolling through the categories by swipe, with a bar that shows the position. */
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

/** Maximum length of a name under a column. Names wrap into several lines. */
const LONGEST = 14
const NARROW = 34
const short = (name: string) => (name.length > LONGEST ? `${name.slice(0, LONGEST - 1)}…` : name)

/** Free space to the right of the last category. */
const RIGHT = 8

/** Returns the options for column and line charts: categories on the x axis, values on the y axis. */
function onAxes(settings: ChartSettings, chart: ECharts): Option {
  const { chartType, opts, unit = 'number', rotate, nested } = settings
  const isLine = chartType === 'line'
  const { visible = isLine ? 5 : 6 } = settings
  const width = chart.getWidth()
  const shown = Math.min(visible, opts.categories?.length || 1)
  const dataZoom = scrolling(settings, visible)
  // A line with only small values must not fill the whole height.
  const highest = Math.max(isLine ? 10 : 0, ...opts.series.flatMap(listOf))
  const room = (width - 50) / shown - 4
  /** True if there is no room for all labels of a line. Only its last value gets one; a touch shows the others. */
  const isDense = isLine && !dataZoom.length && room < NARROW
  /** In a chart with several lines, zeros get no label. */
  const isTold = (value: number, at: number) =>
    isDense ? at === shown - 1 : !isLine || opts.series.length < 2 || value !== 0
  /**
   * ECharts hides overlapping labels and keeps that of the larger point. The highest value of a category therefore gets
   * a slightly larger point.
   */
  const pointSize = (value: unknown, { dataIndex }: { dataIndex: number }) =>
    opts.series.every((series) => Number(value) >= (listOf(series)[dataIndex] ?? 0)) ? 7 : 6
  /**
   * Returns the x position of the value axis. It depends on the width of the axis labels, so it is calculated after
   * layout. A single category is far enough from the axis, so 0 will do.
   */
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
      // The grid includes the axis labels.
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
        // Names wrap. If a category is even too narrow for a date, some labels are left out instead.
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
      // A fixed scale, so that the axis doesn't change while the user scrolls through the categories.
      ...axisScale(highest),
      axisLabel: { ...FONT, formatter: (value: number) => axisLabel(value, unit) },
      splitLine: isLine ? DASHES : { lineStyle: { color: '#eeeef1' } },
    },
    tooltip: {
      trigger: 'axis',
      // ECharts renders the tooltip as HTML, and names are typed by users: escape them.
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
          // A white outline keeps labels readable on top of the lines.
          ...(isLine && { textBorderColor: '#fff', textBorderWidth: 3 }),
          ...(isDense && { align: 'right' as const }),
        },
        // Keeps a long label of the first category from covering the axis.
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

/**
 * Returns the style of a column inside the first one. Its border has the colour of the first column, which stays
 * visible around it.
 */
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
      // Values are shown next to the names of the corners. Inside the radar, low values would overlap.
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
