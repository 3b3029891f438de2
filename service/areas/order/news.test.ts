import { expect, test } from 'vitest'
import { DISPUTED } from '@/areas/help/ticketRecord'
import { AUCTION, DRAW } from '@/areas/market/marketRecord'
import { KIND, PAID, type OrderCharge } from '@/areas/order/orderRecord'
import { dateStr, DAY } from '@/libs/core/dates'
import type { SiteNotice } from '@/state/userRecord'
import { handlers, type Call } from '../../core/area'
import { catchUp, moveClock, seconds } from '../../core/clock'
import { db } from '../../core/db'
import { operator } from '../../core/operator'
import '../../core/server'
import { FAN, FINANCE, FRIEND, HEAD, PLANNER } from '../../testing'
import { findTicket, reject, rule } from '../help/tickets'
import { market } from '../market/goods'
import { resources } from '../resource/resources'
import { findJob } from '../skill/skill'
import { stationOf } from '../station/stations'
import { changeOrder, findOrder, ordersOfKind, redeem } from './orders'

/** Whoever waits, or has to act, hears what happens without them, and finds the page for it. */

const PEOPLE = { FAN, FRIEND, HEAD, FINANCE, PLANNER }

const call = <Reply>(who: number, path: string, body: object = {}) => {
  const me = db.users.find(({ id }) => id === who)!
  return handlers[path]!({ body, me, user: me, origin: '' } as Call) as Reply
}
const operate = (desk: string, action: string, id: number) =>
  operator.request(`/${desk}/${encodeURIComponent(action)}`, {
    method: 'POST',
    body: JSON.stringify({ id }),
  })
const pass = (days: number) => {
  moveClock(days * DAY)
  catchUp()
}
const noticesOf = (who: number) =>
  call<{ list: SiteNotice[] }>(who, '/user/sitemsg', { limit: -1 }).list

/** The station offers something for which two fans pay. */
async function offer(optype: number, bids: object[]) {
  // What the samples sell is over by then, and paid back.
  for (const days of [30, 30]) pass(days)
  const book = {
    categoryid: 5,
    title: '旧画册',
    desc: '只翻过一次',
    ads: '/upfile/a.png',
    amount: 10,
  }
  call(HEAD, '/market/apply', { ...book, optype })
  const { id: goodsid } = market.goods[0]!
  await operate('market', '通过', goodsid)
  for (const [index, bid] of bids.entries()) {
    const [who, address] = [[FAN, 401] as const, [FRIEND, 403] as const][index]!
    const way = { paytype: 1, channel: 'alipay', address: { id: address } }
    redeem(call<OrderCharge>(who, '/market/mine/build', { ...way, goodsid, ...bid }).charge)
  }
}

const custom = () => ordersOfKind(KIND.CUSTOM).find(({ userid }) => userid === FAN)!
const bought = () =>
  ordersOfKind(KIND.SERVICE).find(({ status, refid }) => {
    const job = findJob(refid)
    return status === PAID && job?.opuserid === FAN && !job.isconfirm
  })!
const supported = () => findOrder(500002)!
const dispute = () =>
  findTicket(({ reftype, userid }) => reftype === DISPUTED.GOODS && userid === FRIEND)!

const MARKET = '/pages/market/order2'
const OWN_GOODS = '/pages/mine/market'

test.each<[event: string, prepare: () => unknown, happens: () => unknown, heard: string[]]>([
  [
    'an auction is over',
    () => offer(AUCTION, [{ amount: 12 }, { amount: 20 }]),
    () => pass(8),
    [`FAN 竞拍结束 ${MARKET}`, `FRIEND 恭喜您获得宝贝 ${MARKET}`, `HEAD 宝贝已售出 ${OWN_GOODS}`],
  ],
  [
    'a draw stays below its least sum',
    () => offer(DRAW, [{ nsize: 2 }, { nsize: 1 }]),
    () => [pass(8), pass(1)],
    [`HEAD 请决定是否发货 ${OWN_GOODS}`],
  ],
  [
    'its seller does not decide',
    async () => {
      await offer(DRAW, [{ nsize: 2 }, { nsize: 1 }])
      pass(8)
    },
    () => pass(15),
    [`FAN 订单已退款 ${MARKET}`, `FRIEND 订单已退款 ${MARKET}`, `HEAD 订单已退款 ${OWN_GOODS}`],
  ],
  [
    'a placement that a station pays from its funds is gone',
    () => {
      call(HEAD, '/idols/teamer/isnotify', { issafe: 1 })
      const [project] = call<{ list: { id: number }[] }>(HEAD, '/idols/payment/projects').list
      const { id } = resources.list.find(({ title }) => title.includes('天河路'))!
      const day = dateStr(seconds() + 3 * DAY, 'Y/m/d')
      const items = [{ id, reserve: `${day}~${day}`, nums: 1 }]
      const way = { paytype: 8, channel: 'prjpay', yyaid: project!.id }
      call(HEAD, '/resource/order/build', { ...way, items })
    },
    () => pass(3),
    [
      'HEAD 订单已关闭 /pages/resource/order',
      ...['FINANCE', 'PLANNER'].map(
        (who) => `${who} 订单已关闭 /pages/idols/station/audit_finance`,
      ),
    ],
  ],
  [
    'one of a station gives no money back, and the others go on',
    () => {
      const { id } = supported()
      call(FAN, '/idols/refund/apply', { id, remark: '不想要了' })
      stationOf(HEAD)!
        .members.find(({ userid }) => userid === PLANNER)!
        .access.push('F006')
    },
    () => {
      const { id, refid: yyaid } = supported()
      call(FINANCE, '/idols/refund/reject', { yyaid, orderids: [id] })
    },
    [
      'FAN 退款申请已结束 /pages/idols/order',
      'HEAD 退款申请已结束 /pages/idols/refund',
      'PLANNER 退款申请已结束 /pages/idols/waiting',
    ],
  ],
  [
    'staff name the freight',
    () => changeOrder(custom(), { status: PAID, items: [{ ...custom().items[0]!, attchs: {} }] }),
    () => operate('freight', '定运费', custom().items[0]!.id!),
    ['FAN 请支付运费 /pages/market/order'],
  ],
  [
    'staff refund a service that somebody works on',
    () => {},
    () => operate('orders', '退款', bought().id),
    ['FINANCE 订单已退款 /pages/skill/order_detail', 'FAN 订单已退款 /pages/skill/order'],
  ],
  [
    'customer service rules for the seller',
    () => reject(dispute(), '已经寄出'),
    () => rule(dispute(), false, '交易继续'),
    [`FRIEND 退款申请已结束 ${MARKET}`, `FAN 退款申请已结束 ${OWN_GOODS}`],
  ],
])('%s', async (_, prepare, happens, heard) => {
  await prepare()
  const people = Object.entries(PEOPLE).map(([name, who]) => ({
    ...{ name, who },
    before: noticesOf(who).length,
  }))
  await happens()
  const told = people.flatMap(({ name, who, before }) =>
    noticesOf(who)
      .slice(0, -before || undefined)
      .map(({ title, link }) => `${name} ${title} ${link!.split('?')[0]}`),
  )
  for (const row of heard) expect(told.filter((said) => said === row)).toHaveLength(1)
})
