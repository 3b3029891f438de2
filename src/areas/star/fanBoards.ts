import { dateStr } from '@/libs/core'
import { Storage } from '@/libs/config'
import { getStorage, setStorage } from '@/platform/storage'

/** A measure by which the fans of a star are ranked. Also the name of the field with the value. */
export type FanMeasure = 'score' | 'amounts' | 'likes' | 'juages' | 'signeds'

interface FanBoard {
  measure: FanMeasure
  name: string
  /** Explains what counts for this ranking. */
  explained: readonly string[]
}

export const fanBoards: readonly FanBoard[] = [
  {
    measure: 'score',
    name: '活跃',
    explained: [
      '【活跃】：是Zelvo衡量用户活跃度的参数，用户每日上线APP、发布图片、评论、点赞他人作品均可获得活跃值增长',
    ],
  },
  {
    measure: 'amounts',
    name: '应援',
    explained: ['【应援】根据参与应援情况进行排序', '应援值：应援相关订单，每捐献1元=1点应援值,'],
  },
  {
    measure: 'likes',
    name: '获赞',
    explained: [
      '【获赞】根据发布作品获赞情况进行排序',
      '获赞数：在该明星圈子发布的作品被累计点赞的数量总和',
    ],
  },
  {
    measure: 'juages',
    name: '裁决',
    explained: [
      '【裁决】根据参与巡查组累计裁决次数进行排序',
      '裁决数：在“巡查组”参与裁决案件的次数，本板单仅显示参与该明星圈子的裁决数，并非累计总和',
    ],
  },
  {
    measure: 'signeds',
    name: '签到',
    explained: ['【签到】根据用户的累计签到次数进行排序', '签到数：在任务中心的累计签到次数的总和'],
  },
]

interface FanUser {
  userid: number
  nick: string
  avatar: string
}

export type FanRow = { user: FanUser } & Partial<Record<FanMeasure, number>>

/** The place of the fan whose page shows the ranking. */
export interface FanPlace {
  rank: number
  nsize: number
  /** Only in the ranking by support: 1 when the fan has chosen to appear in it. */
  isopen?: number
  user?: FanUser
}

declare module '@/platform/storage' {
  interface Stored {
    /** The last star for which the support was recalculated, with the day as 20260501. */
    payReset: Record<number, string>
  }
}

const today = () => dateStr(null, 'Ymd')

/** Support can be recalculated once a day. */
export const isSynced = (starid: number) =>
  (getStorage(Storage.onPayReset)?.[starid] ?? '') >= today()

export const markSynced = (starid: number) => setStorage(Storage.onPayReset, { [starid]: today() })
