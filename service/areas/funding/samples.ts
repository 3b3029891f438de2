/*
 * Creates sample funding projects, from running ones to ended, hidden and not yet started ones,
 * and the payments that supporters made for them. The builders fill in defaults, `sampleProjects`
 * sets what differs, and `sampleJoins` takes the finished projects and merges invented payments
 * with those of paid orders. Times count from the current clock, so a project has the same state
 * whenever the data is created. The crowd uses no random numbers: the same project and count give
 * the same fans and goods.
 */
import { isStillPaid, KIND } from '@/areas/order/orderRecord'
import {
  GOODS,
  IN_REVIEW,
  ONLINE,
  UNLIMITED,
  type ProjectRemark,
} from '@/areas/funding/projectRecord'
import { DAY } from '@/libs/core/dates'
import { seconds } from '../../core/clock'
import { art, publicProfile, nextId } from '../../core/db'
import { ordersOfKind, type Order } from '../order/orders'
import type { Join, StoredGoods, StoredProject } from './projects'

/** Sample projects in various states, with their supporters. */

export const newGoods = (fields: Partial<StoredGoods>): StoredGoods => ({
  id: nextId('projectGoods'),
  name: '',
  icon: '',
  memo: '',
  price: 0,
  quantity: 0,
  maxbuy: 0,
  issurpass: 0,
  isprepaid: 0,
  isvirtual: 0,
  isonlyone: 0,
  data: '',
  bprice: 0,
  dealt: 0,
  ...fields,
})

/**
 * Each call takes a new id and creates its own arrays, so two projects don't share `goods` or
 * `marks` unless the caller passes the same ones. `fields` comes last and replaces the defaults,
 * even with an explicit undefined. Without a `status` the project stays in review, and a `reserve`
 * of 0 keeps it out of the competition for splash days.
 */
export const newProject = (fields: Partial<StoredProject>): StoredProject => ({
  id: nextId('project'),
  sid: 801,
  ostype: GOODS,
  status: IN_REVIEW,
  memo: '',
  title: '',
  desc: '',
  ads: '',
  attachs: {},
  start: seconds(),
  expire: seconds() + 7 * DAY,
  amount: 0,
  issurpass: 1,
  privacy: 0,
  cryptcode: '',
  ishidden: 0,
  isshowsales: 0,
  isaddress: 0,
  postage: 0,
  remtepostage: 0,
  isremark: 0,
  remarks: [],
  reserve: 0,
  marks: [],
  goods: [],
  deposit: 0,
  chaddress: 1,
  balanced: false,
  ...fields,
})

export const cover = (emoji: string) => art(emoji, '750x500')
/**
 * Negative days lie in the past: `at(-12)` and `at(18)` make a project that began 12 days ago and
 * runs for 18 more.
 */
export const at = (days: number) => seconds() + days * DAY
const weibo: ProjectRemark = { name: '微博ID', isempty: 0 }

/**
 * The order matters, because `SUPPORTS` is matched by position. Ids and times are taken at the
 * call, not when the module loads.
 */
export const sampleProjects = (): StoredProject[] => [
  newProject({
    status: ONLINE,
    title: '林夏 25 岁生日 · 地铁灯箱应援',
    ads: cover('birthday-cake'),
    desc: '五月二十日，和林夏一起过 25 岁生日。\n这一次我们想点亮人民广场站的 12 封灯箱，让路过的每一个人都看见她的名字。\n所有票据会在活动结束后的七天内公开。',
    attachs: { thumbs: [art('metro', '750x500'), art('bouquet', '750x500')] },
    start: at(-12),
    expire: at(18),
    amount: 30000,
    isshowsales: 1,
    isaddress: 1,
    postage: 0,
    remtepostage: 10,
    isremark: 1,
    remarks: [weibo, { name: '想对林夏说的话', isempty: 1 }],
    marks: [
      { stime: at(-12), text: '项目发起，灯箱档期已预定' },
      { stime: at(-5), text: '灯箱画面定稿', link: '/pages/resource/detail?id=1' },
    ],
    goods: [
      newGoods({
        name: '礼包 A：手幅 + 小卡',
        icon: art('scroll'),
        memo: '生日手幅一条，小卡两张随机',
        price: 59,
        quantity: 600,
      }),
      newGoods({
        name: '礼包 B：限定小熊',
        icon: art('teddy-bear'),
        memo: '15 厘米坐姿小熊，戴生日帽',
        price: 129,
        quantity: 120,
        maxbuy: 2,
      }),
      newGoods({
        name: '点亮一小时',
        icon: art('light-bulb'),
        memo: '不寄实物，名字写进感谢长图',
        price: 9.9,
        quantity: UNLIMITED,
        issurpass: 1,
      }),
    ],
  }),
  newProject({
    status: ONLINE,
    title: '巡演北京站 · 内场手环',
    ads: cover('guitar'),
    desc: '只给已经抢到内场票的同学，验证码在群公告里。',
    start: at(-2),
    expire: at(9),
    privacy: 1,
    cryptcode: 'Lx0520bj',
    isaddress: 1,
    postage: 8,
    remtepostage: 18,
    goods: [
      newGoods({
        name: '发光手环',
        icon: art('glowing-star'),
        memo: '和舞台灯光同步',
        price: 25,
        quantity: 300,
        maxbuy: 1,
      }),
    ],
  }),
  newProject({
    status: ONLINE,
    title: '出道五周年 · 纪念画册',
    ads: cover('open-book'),
    desc: '120 页，收录五年里 36 位站姐的照片。',
    start: at(3),
    expire: at(30),
    amount: 8000,
    isaddress: 1,
    postage: 6,
    remtepostage: 15,
    goods: [
      newGoods({
        name: '纪念画册',
        icon: art('open-book'),
        memo: '布面精装，附赠书签',
        price: 88,
        quantity: 200,
      }),
    ],
  }),
  newProject({
    status: ONLINE,
    title: '以林夏之名 · 山区小学的冬天',
    ads: cover('mountain'),
    desc: '100 份棉衣已经送到孩子们手上，谢谢每一位支持者。',
    attachs: { thumbs: [art('backpack', '750x500')] },
    start: at(-60),
    expire: at(-9),
    amount: 6000,
    isshowsales: 1,
    goods: [
      newGoods({
        name: '一件棉衣',
        icon: art('coat'),
        memo: '送给一个孩子',
        price: 60,
        quantity: 100,
      }),
    ],
  }),
  newProject({
    status: ONLINE,
    title: '新专辑《盛夏》数字专辑集资',
    ads: cover('headphone'),
    desc: '付款后在订单里直接看到激活码。',
    start: at(-1),
    expire: at(6),
    ishidden: 1,
    goods: [
      newGoods({
        name: '数字专辑激活码',
        icon: art('optical-disk'),
        memo: '每个激活码可用一次',
        price: 20,
        quantity: 5,
        isvirtual: 1,
        data: ['SX25-7KQM', 'SX25-P3VD', 'SX25-9HTA', 'SX25-W6NE', 'SX25-2BRY'].join('\n'),
      }),
      newGoods({
        name: '高清壁纸合集',
        icon: art('framed-picture'),
        memo: '30 张，网盘下载',
        price: 5,
        quantity: UNLIMITED,
        issurpass: 1,
        isvirtual: 1,
        isonlyone: 1,
        data: '网盘链接 https://pan.example/linxia 提取码 lx25',
      }),
    ],
  }),
  newProject({
    status: ONLINE,
    title: '官方应援棒团购 · 定金',
    ads: cover('magic-wand'),
    desc: '现在付定金，工厂报价出来以后补齐尾款。',
    start: at(-4),
    expire: at(5),
    isaddress: 1,
    postage: 10,
    remtepostage: 20,
    goods: [
      newGoods({
        name: '应援棒',
        icon: art('magic-wand'),
        memo: '第三代，可蓝牙同步',
        price: 20,
        quantity: 500,
        maxbuy: 3,
        isprepaid: 1,
      }),
    ],
  }),
]

/** Fans without an account. */
const FANS = [
  ['阿夏今天也很困', 'sloth'],
  ['木木', 'seedling'],
  ['荔枝味汽水', 'tropical-drink'],
  ['Summer_lx', 'sun'],
  ['林夏的第 520 颗星', 'star'],
  ['橘子不吃橘子', 'tangerine'],
  ['要去看巡演', 'ticket'],
  ['芝士年糕', 'cheese-wedge'],
  ['一颗小松果', 'chipmunk'],
  ['北纬三十度', 'compass'],
  ['晚风', 'leaf-fluttering-in-wind'],
  ['豆豆眼', 'panda'],
] as const

/** Returns the support of a fan without an account. */
export function fanJoin(
  { id: yyaid }: StoredProject,
  fan: number,
  support: Pick<Join, 'money' | 'stime' | 'nums'>,
): Join {
  // `fan` must be an index from 0 to 11. `crowd` keeps to that, because `part` is below 1 and
  // `part ** 2 * 12` therefore below 12.
  const [nick, emoji] = FANS[fan]!
  // The zeros stand for no order and no account. `/idols/join/certify` refuses a `userid` of 0, so
  // these fans have no certificate.
  return { orderid: 0, yyaid, userid: 0, nick, avatar: art(emoji), ...support }
}

/** Returns this number of payments by fans, one piece each. */
export const crowd = (project: StoredProject, count: number): Join[] =>
  Array.from({ length: count }, (_, index) => {
    // Steps of 0.618 spread the values evenly over 0 to 1 without repeating soon: 0, 0.618, 0.236,
    // 0.854. Squaring `part` below favours low fan numbers: index 1 gives 0.382 × 12 = 4.58, so
    // fan 4.
    const part = (index * 0.618) % 1
    // The first fans support more often, and the first goods sell best.
    const { start, goods } = project
    // Multiplying by 7 and keeping the fraction makes the choice of goods differ from that of the
    // fan. The power of 1.5 favours the front of the list. With three goods, index 1 gives 0.326,
    // then 0.186 × 3 = 0.56, so the first; index 3 gives 0.978, then 2.9, so the third. A project
    // without goods needs a count of 0.
    const row = goods[Math.floor(((part * 7) % 1) ** 1.5 * goods.length)]!
    return fanJoin(project, Math.floor(part ** 2 * FANS.length), {
      money: row.price,
      stime: start + (index + 1) * 1800 + ((index * 397) % 1800),
      nums: { [row.id]: 1 },
    })
  })

/** Returns the support that belongs to a paid order. */
export function toJoin({ id, userid, refid, amount, items }: Order): Join {
  // The profile is spread first, so that the fields of the payment win over it. `stime` is the
  // moment of the call; `sampleJoins` replaces it for older orders.
  return {
    ...publicProfile(userid),
    orderid: id,
    yyaid: refid,
    money: amount,
    stime: seconds(),
    nums: Object.fromEntries(items.map(({ itemid, nums }) => [itemid, nums])),
  }
}

/**
 * One count per project, in the order of `sampleProjects`. Payments are about half an hour apart,
 * so a count must fit into the time since the start: 168 take about 3.5 of the first project's 12
 * days. The third project hasn't started and gets none. The fourth sells all its 100 pieces, and
 * 100 × 60 reaches its `amount` of 6000.
 */
const SUPPORTS = [168, 21, 0, 100, 0, 43]

/** Returns the payments for the sample projects, the oldest first. */
export const sampleJoins = (projects: StoredProject[]): Join[] =>
  [
    ...projects.flatMap((project, index) => crowd(project, SUPPORTS[index]!)),
    ...ordersOfKind(KIND.FUNDING)
      .filter(isStillPaid)
      .map((order) => {
        // Every paid funding order must refer to a project in the list, otherwise this
        // destructuring throws.
        const { start } = projects.find(({ id }) => id === order.refid)!
        // Keeps a payment from lying before the start of its project. An order with id 50 counts
        // from `start` + 2000 seconds at the earliest, since 50 % 24 is 2. The remainder spreads
        // such orders over about six hours.
        return { ...toJoin(order), stime: Math.max(order.stime, start + (order.id % 24) * 1000) }
      }),
  ].sort((one, other) => one.stime - other.stime)
