import type { Measure } from './starshowSrv'

/** A monthly figure. `ostype` is its number in requests. */
export interface FigureKind {
  ostype: number
  title: string
  /** Name of the star's curve in the chart. Defaults to the name of the star. */
  name?: string
  /** Values for the request that replace the measure of the page and the level of the star. */
  lptype?: Measure
  level?: number
}

/** A tab with charts. Without `charts`, it shows the fan stations of the star. */
interface MeasureTab {
  name: string
  charts?: readonly FigureKind[]
}

const kind = (ostype: number, title: string, name = title): FigureKind => ({ ostype, title, name })

const ofStar = (ostype: number, title: string, more?: Partial<FigureKind>): MeasureTab => ({
  name: title,
  charts: [{ ostype, title, ...more }],
})

/** Content of each measure's page. */
export const measurePages: Readonly<
  Record<Measure, { label: string; tabs: readonly MeasureTab[] }>
> = {
  1: {
    label: '粉丝购买力',
    tabs: [
      { name: '粉丝筹款', charts: [{ ostype: 1, title: '筹款金额' }] },
      { name: '粉丝站排名' },
    ],
  },
  2: {
    label: '活跃度',
    tabs: [
      {
        name: '微博互动',
        charts: [
          // For this figure, the service expects a fixed level.
          { ...kind(2, '微博转发', '转发数'), level: 1 },
          kind(3, '微博评论', '评论数'),
          kind(11, '微博点赞', '点赞数'),
        ],
      },
      { name: '超话活跃', charts: [kind(4, '影响力'), kind(5, '发帖数'), kind(6, '粉丝数')] },
    ],
  },
  3: {
    label: '关注度',
    tabs: [
      // For this figure, the service expects a fixed measure.
      ofStar(7, '百度搜索', { lptype: 1 }),
      ofStar(8, '百度资讯'),
      ofStar(9, '微博热搜'),
      ofStar(10, '微博阅读'),
    ],
  },
}
