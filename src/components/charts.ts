/*
 * Turns chart settings into ECharts options and manages the chart instance in an element.
 * Importing the module registers the chart types, components and SVG renderer, which has to happen
 * before a chart is created. Each draw fills in the defaults, lets the builder for the chart type
 * produce its part, and adds the legend, palette and tooltip settings that all types share. The
 * instance lives in the closure of its creator, and its owner must end it when the element goes
 * away.
 */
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
  LegendComponent,
  RadarComponent,
  TooltipComponent,
} from 'echarts/components'
import type {
  DataZoomComponentOption,
  GridComponentOption,
  LegendComponentOption,
  RadarComponentOption,
  TooltipComponentOption,
} from 'echarts/components'
import { format, init, use, type ComposeOption } from 'echarts/core'
import { LabelLayout } from 'echarts/features'
import { SVGRenderer } from 'echarts/renderers'
import { formatPrice } from '@/libs/core'
import { axisLabel, type ChartSeries, type ChartSettings } from './chartData'

/** Draws charts. It is large and is loaded when the first chart shows. */
use([
  BarChart,
  DataZoomComponent,
  GridComponent,
  LabelLayout,
  LegendComponent,
  LineChart,
  PieChart,
  RadarChart,
  RadarComponent,
  SVGRenderer,
  TooltipComponent,
])

/**
 * Covers only the parts registered above. A new chart type or component has to be added both here
 * and in the registration.
 */
type Option = ComposeOption<
  | BarSeriesOption
  | DataZoomComponentOption
  | GridComponentOption
  | LegendComponentOption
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
/**
 * ECharts takes these in turn for series or slices whose own colour is undefined.
 */
const COLORS = ['#ffd300', '#718ec9', '#56c391', '#f58139', '#9b6eb1', '#73bce1']

/**
 * Wraps a single number in a list and copies an array, because the data is readonly while the
 * options take mutable arrays.
 */
const listOf = ({ data }: ChartSeries) => (typeof data === 'number' ? [data] : [...data])

/** Writes a value of a series; those of an axis in yuan are all money. */
const writer =
  ({ unit }: ChartSettings, { money = unit === 'yuan' }: ChartSeries) =>
  (value: unknown) =>
    money ? formatPrice(Number(value)) : String(value)

/** A window over the categories, which a finger moves, and a bar that shows where it stands. */
function scrolling({
  chartType,
  opts,
  latest,
  visible = chartType === 'line' ? 5 : 6,
}: ChartSettings): DataZoomComponentOption[] {
  // With 10 categories and 6 visible, the window covers indexes 0 to 5, or 4 to 9 if the latest
  // come first.
  const count = opts.categories?.length ?? 0
  // An empty list also tells the caller that no bar is drawn, so it reserves no space below the
  // grid.
  if (count <= visible) return []
  const startValue = latest ? count - visible : 0
  const endValue = startValue + visible - 1
  // The value axis stays as it is while the categories move.
  const place = { startValue, endValue, zoomLock: true, filterMode: 'none' } as const
  return [
    { type: 'inside', ...place, preventDefaultMouseMove: false, zoomOnMouseWheel: false },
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

/** Columns and lines: categories below, values at the left. */
function onAxes(settings: ChartSettings): Option {
  const { chartType, opts, unit = 'number', rotate } = settings
  const isLine = chartType === 'line'
  const dataZoom = scrolling(settings)
  // Without any values this is -Infinity, which is below 10, so an empty line chart still gets an
  // axis up to 10.
  const highest = Math.max(...opts.series.flatMap(listOf))
  return {
    grid: {
      top: opts.legend?.show ? 52 : 24,
      left: 0,
      right: 8,
      bottom: dataZoom.length ? 14 : 0,
      // The labels of the axes lie within, too.
      outerBoundsMode: 'same',
      outerBoundsContain: 'axisLabel',
    },
    dataZoom,
    xAxis: {
      type: 'category',
      data: [...(opts.categories ?? [])],
      axisLabel: { ...FONT, rotate: rotate ? 45 : 0, interval: 0, hideOverlap: true },
      axisTick: { show: false },
      axisLine: { lineStyle: { color: '#ccc' } },
      splitLine: isLine ? DASHES : { show: false },
    },
    yAxis: {
      type: 'value',
      // Few and small values must not fill the whole height.
      max: isLine && highest < 10 ? 10 : undefined,
      splitNumber: 5,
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
            // The index fits because the chart's series are mapped from this same list in the same
            // order.
            const series = opts.series[seriesIndex]!
            const text = `${series.name}:${writer(settings, series)(value)}`
            return format.encodeHTML(name ? `${name} ${text}` : text)
          })
          .join('<br>'),
    },
    series: opts.series.map((series) => {
      const write = writer(settings, series)
      const shared = {
        name: series.name,
        data: listOf(series),
        itemStyle: { color: series.color },
        label: { ...FONT, show: true, formatter: ({ value }: { value: unknown }) => write(value) },
        labelLayout: { hideOverlap: true },
      }
      // The label of a column is set again after the shared settings, since a later key replaces
      // the earlier one. It keeps the shared font and formatter and only gains its position.
      return isLine
        ? { type: 'line', smooth: true, symbol: 'circle', symbolSize: 6, ...shared }
        : { type: 'bar', barMaxWidth: 40, ...shared, label: { ...shared.label, position: 'top' } }
    }),
  }
}

/**
 * Each series becomes one slice, so the index of a slice in the chart is also its index in the
 * list of series.
 */
function pie(settings: ChartSettings): Option {
  const { series } = settings.opts
  // Writes the amount itself in the tooltip, while the label on the slice shows only its
  // percentage.
  const slice = (index: number) => {
    const { name, data } = series[index]!
    return `${name}:${writer(settings, series[index]!)(data)}`
  }
  return {
    tooltip: {
      trigger: 'item',
      // The parameter may be typed as one item or a list. Flattening handles both, and the first
      // item is the touched slice.
      formatter: (item) => format.encodeHTML(slice([item].flat()[0]!.dataIndex)),
    },
    series: {
      type: 'pie',
      radius: '62%',
      center: ['50%', '44%'],
      label: { fontSize: 11, color: INK, formatter: '{d}%' },
      labelLine: { length: 8, length2: 7 },
      data: series.map(({ name, data, color }) => ({
        name,
        value: listOf({ name, data })[0],
        itemStyle: { color },
      })),
    },
  }
}

/**
 * Each category is a corner and each series an area over all of them. The scale ends at 100 for
 * every corner, so values are expected to lie between 0 and 100 and to follow the order of the
 * categories.
 */
function radar({ opts }: ChartSettings): Option {
  return {
    radar: {
      indicator: (opts.categories ?? []).map((name) => ({ name, max: 100 })),
      splitNumber: 1,
      center: ['50%', '58%'],
      radius: '76%',
      axisName: { fontSize: 12, color: INK },
      splitArea: { show: false },
      axisLine: { lineStyle: { color: '#ccc' } },
      splitLine: { lineStyle: { color: '#ccc' } },
    },
    series: {
      type: 'radar',
      data: opts.series.map((series) => ({
        name: series.name,
        value: listOf(series),
        itemStyle: { color: series.color },
        areaStyle: { opacity: 0.7 },
        label: { ...FONT, show: true },
      })),
    },
  }
}

function optionOf(given: ChartSettings): Option {
  const { chartType = 'column', opts } = given
  // The default unit also decides how values are written. Columns without a unit count in yuan, so
  // their labels become prices unless a series sets its money flag to false.
  const settings = { ...given, unit: given.unit ?? (chartType === 'column' ? 'yuan' : 'number') }
  // The settings may still lack a chart type here. The axis builder treats anything but a line as
  // columns, so that works.
  const kind = { column: onAxes, line: onAxes, pie, radar }[chartType](settings)
  // The legend lies below a pie and above the other types, where the axis charts leave a larger
  // top margin for it.
  const legend: LegendComponentOption = {
    type: 'scroll',
    show: !!opts.legend?.show,
    [chartType === 'pie' ? 'bottom' : 'top']: 0,
    itemWidth: 12,
    itemHeight: 8,
    icon: 'roundRect',
    textStyle: { fontSize: 11, color: INK },
  }
  // The tooltip must come after the spread: it merges the shared settings with those of the chart
  // type, which would otherwise replace them. A radar brings none and gets just the shared ones.
  return {
    backgroundColor: '#fff',
    color: COLORS,
    legend,
    ...kind,
    tooltip: { confine: true, textStyle: { fontSize: 12 }, ...kind.tooltip },
  }
}

/** Puts a chart into an element. */
export function createChart(element: HTMLElement) {
  // ECharts takes its size from the element, so the element should be laid out by now.
  const chart = init(element)
  return {
    // Replaces the previous options completely. With merging, series or scroll settings of the
    // last drawing could remain after the data shrinks.
    draw: (settings: ChartSettings) => chart.setOption(optionOf(settings), { notMerge: true }),
    // To be called after the element changes size, as ECharts doesn't notice that itself.
    fit: () => chart.resize(),
    // Releases the instance, which can't draw or resize afterwards.
    end: () => chart.dispose(),
  }
}
