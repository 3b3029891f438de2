import { dateStr } from '@/libs/core/dates'
import { seconds } from './clock'
import { art, nextId } from './db'
import type { Order } from './orders'

/** Orders of the sample users: of every kind, five recent and the rest in the archive. */

const DAY = 86400

type Sample = [optype: number, title: string, emoji: string, amount: number, more?: Partial<Order>]

const kinds: Sample[] = [
  [7, '地铁灯箱 · 人民广场站', 'metro', 4800],
  [5, '林夏 25 岁生日 · 地铁灯箱应援', 'birthday-cake', 59],
  [6, '演唱会限定小熊', 'teddy-bear', 88],
  [3, '定制手幅 50 条', 'scroll', 175],
  [15, 'Kiv币充值', 'coin', 98, { premoney: 2 }],
  [1, '应援海报设计', 'artist-palette', 120],
  [2, '生日视频剪辑', 'clapper-board', 260],
  [8, '山区图书角', 'books', 20],
  [12, '官方应援灯', 'light-bulb', 129],
  [13, '许愿盒', 'shooting-star', 9.9, { remark: '希望巡演能来我的城市', ischeck: 1 }],
  [14, '流浪猫口粮', 'cat-face', 15],
]
/** Fewer than the kinds, so that each kind comes in several states. */
const STATES = [1, 1, 3, 2, 0, -1, 1]

function order(userid: number, index: number): Order {
  const [optype, title, emoji, price, more] = kinds[index % kinds.length]!
  const stime = seconds() - (index + 1) * 3 * DAY
  const status = STATES[index % STATES.length]!
  const nums = optype === 5 && index > 10 ? 2 : 1
  const addtime = dateStr(stime, 'Y-m-d h:i:s')
  const id = nextId('order', 500001)
  const line = { itemid: index + 1, name: title, ads: art(emoji), nums, amount: price * nums }
  const days = { reserve: `${dateStr(stime + 20 * DAY)} 至 ${dateStr(stime + 22 * DAY)}` }
  return {
    id,
    ordersn: `${dateStr(stime, 'Ymdhis')}${id}`,
    optype,
    status,
    title,
    amount: price * nums,
    discount: 0,
    premoney: 0,
    channel: optype === 5 ? 'alipay' : 'alipaygs',
    stime,
    addtime,
    paytime: status === 0 || status === -1 ? '' : dateStr(stime + 60, 'Y-m-d h:i:s'),
    userid,
    refid: index + 1,
    starid: 1,
    yyaid: 0,
    issegs: index < 5 ? 0 : 1,
    ...more,
    items: [optype === 7 ? { ...line, ...days } : line],
  }
}

const USERS = [10086201, 10086202, 10086203]
const PER_USER = 30

/** The newest of a user comes first. */
export function sampleOrders(): Order[] {
  return USERS.flatMap((userid) =>
    Array.from({ length: PER_USER }, (_, index) => order(userid, index)),
  )
}
