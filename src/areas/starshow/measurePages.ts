import type { Measure } from './starshowSrv'

/** A kind of monthly figures, by the number that the service gives it. */
export interface FigureKind {
  ostype: number
  title: string
  /** The name of the star's own curve; without one it is the star's. */
  name?: string
  /** What the service is told in place of the page's measure and of the star's level. */
  lptype?: Measure
  level?: number
}

/** A tab has charts, or the stations of the star. */
interface MeasureTab {
  name: string
  charts?: readonly FigureKind[]
}

const kind = (ostype: number, title: string, name = title): FigureKind => ({ ostype, title, name })

const ofStar = (ostype: number, title: string, more?: Partial<FigureKind>): MeasureTab => ({
  name: title,
  charts: [{ ostype, title, ...more }],
})

/** What the page of each measure shows. */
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
          // The service has always been sent this level here.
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
      // … and this measure here.
      ofStar(7, '百度搜索', { lptype: 1 }),
      ofStar(8, '百度资讯'),
      ofStar(9, '微博热搜'),
      ofStar(10, '微博阅读'),
    ],
  },
}
