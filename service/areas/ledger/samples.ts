import { rankColor } from '@/libs/constants'
import { DAY } from '@/libs/core/dates'
import { daysBack, seconds } from '../../core/clock'
import { art, idOf, nextId } from '../../core/db'
import type { Invitation, StoredComment, StoredEntry, StoredProject, StoredReader } from './ledgers'

/** Sample ledgers of two stations: one is public, the other is for invited readers. */

const [FAN, FRIEND, HEAD, FINANCE, PLANNER, ISLAND] = [
  idOf('小满'),
  idOf('一只栗子'),
  idOf('林夏应援站'),
  idOf('阿柚'),
  idOf('北北'),
  idOf('周屿的岛'),
]
const READERS = [idOf('青提'), idOf('阿海')]

type Line = [amount: number, remark: string, picture?: string]

/** Projects of a station with their purpose, income and expenses. */
const ACCOUNTS: [name: string, purpose: string, lines: Line[]][] = [
  [
    '生日应援',
    '25岁生日会场布置与礼物',
    [
      [6800, '生日集资第一批到账'],
      [-1280.5, '会场气球和背景布', 'balloon'],
      [3200, '生日集资第二批到账'],
      [-459, '定制蛋糕', 'birthday-cake'],
      [-320, '鲜花定金', 'bouquet'],
      [-86.4, '打印节目单'],
    ],
  ],
  [
    '地铁灯箱',
    '人民广场站灯箱两周',
    [
      [5200, '灯箱集资到账'],
      [-2600, '灯箱定金', 'receipt'],
      [-180, '画面设计'],
      [-2600, '灯箱尾款', 'receipt'],
      [1500, '灯箱集资追加'],
      [-260, '画面加急输出'],
    ],
  ],
  [
    '应援咖啡车',
    '探班当天请剧组喝咖啡',
    [
      [2400, '咖啡车集资到账'],
      [-1680, '咖啡车一天', 'hot-beverage'],
      [-120, '杯套贴纸'],
      [-210, '司机和停车'],
      [-45.5, '现场冰块'],
      [300, '多收的押金退回'],
    ],
  ],
  [
    '演唱会手幅',
    '上海场免费发放',
    [
      [-980, '手幅500条', 'scroll'],
      [1600, '站子众筹'],
      [-75, '快递到场馆'],
      [-60, '现场志愿者饮料'],
      [-36, '橡皮筋和封套'],
      [200, '粉丝捐的路费'],
    ],
  ],
  [
    '山区图书角',
    '以林夏之名捐的图书',
    [
      [3000, '图书角专款到账'],
      [-2150, '图书300册', 'books'],
      [-185, '图书寄往学校'],
      [-90, '书架标签'],
      [500, '匿名粉丝捐款'],
      [-48, '感谢卡片'],
    ],
  ],
  [
    '纪念画册',
    '出道五周年画册',
    [
      [1800, '画册预付款'],
      [-880, '打样两次', 'artist-palette'],
      [-300, '排版费用'],
      [-150, '授权图片'],
      [-64, '样书快递'],
    ],
  ],
  [
    '打投会员',
    '节目期间的会员',
    [
      [900, '打投专款到账'],
      [-498, '会员20个月'],
      [-150, '加油包'],
      [-30, '手机流量'],
      [-25, '数据表工具'],
    ],
  ],
  [
    '站子日常',
    '图床、抽奖和快递',
    [
      [600, '站长垫付'],
      [-128, '图床一年'],
      [-66, '抽奖小卡', 'wrapped-gift'],
      [-24, '抽奖快递'],
      [-18.8, '胶带和信封'],
    ],
  ],
]

const ISLAND_ACCOUNTS: typeof ACCOUNTS = [
  [
    '灯塔计划',
    '音乐节应援',
    [
      [4000, '音乐节集资到账'],
      [-1500, '荧光棒', 'sparkles'],
      [-220, '快递'],
    ],
  ],
]

const TALK: [userid: number, text: string][] = [
  [HEAD, '是的，发票在第二张图里'],
  [FRIEND, '看到了，谢谢站长'],
  [PLANNER, '灯箱周五晚上亮，大家记得去打卡'],
  [FINANCE, '画面也核对过了'],
  [FRIEND, '辛苦大家！'],
]

function accountsOf(sid: number, writers: number[], accounts: typeof ACCOUNTS) {
  const now = seconds()
  const projects = accounts.map(([name, remark], index): StoredProject => {
    // Gives neighbours in a chart colours that are easy to distinguish.
    const color = rankColor[(index * 7 + 5) % rankColor.length]!
    return { id: nextId('ledgerProject', 71), sid, name, color, remark }
  })
  // Mix the projects: the first entry of each, then the second of each, and so on.
  const lines = projects
    .flatMap(({ id }, index) => accounts[index]![2].map((line, step) => ({ id, line, step })))
    .sort((one, other) => one.step - other.step)
  const entries = lines.map(({ id: projectid, line: [amount, remark, picture] }, index) => ({
    id: nextId('ledgerEntry', 7001),
    sid,
    projectid,
    amount,
    remark,
    userid: writers[index % writers.length]!,
    addtime: now - Math.round((1 - index / lines.length) * 29 * DAY),
    thumbs: picture ? [art(picture), art('receipt')] : [],
  }))
  return { projects, entries }
}

export function sampleLedgers() {
  const own = accountsOf(801, [HEAD, FINANCE, HEAD], ACCOUNTS)
  const island = accountsOf(803, [ISLAND], ISLAND_ACCOUNTS)
  // The comments are about the latest entry with a receipt.
  const billid = own.entries.findLast(({ thumbs }) => thumbs.length)!.id
  const say = (userid: number, text: string, minutes: number): StoredComment => ({
    id: nextId('ledgerComment', 7501),
    billid,
    userid,
    text,
    lineid: 0,
    touserid: 0,
    stime: seconds() - minutes * 60,
  })
  const question = say(FRIEND, '这一笔有发票吗？', 90)
  const replies = TALK.map(([userid, text], index) => ({
    ...say(userid, text, 80 - index * 10),
    lineid: question.id,
    touserid: index ? TALK[index - 1]![0] : FRIEND,
  }))
  return {
    projects: [...own.projects, ...island.projects],
    entries: [...own.entries, ...island.entries] as StoredEntry[],
    comments: [say(FAN, '账目好清楚', 200), question, ...replies],
    readers: READERS.map((userid, index): StoredReader => ({
      id: nextId('ledgerReader', 7801),
      sid: 801,
      userid,
      times: 7 - index * 4,
      lsttime: daysBack(index + 1, userid),
    })),
    invitations: [] as Invitation[],
    /** Stations whose ledger is only for invited readers. */
    closed: [803],
  }
}
