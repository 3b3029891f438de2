import { expect, test } from 'vitest'
import { DISPUTED } from '@/areas/help/ticketRecord'
import { AUCTION, DRAW, FIXED_PRICE } from '@/areas/market/marketRecord'
import { KIND, PAID, type OrderCharge } from '@/areas/order/orderRecord'
import { dateStr, DAY } from '@/libs/core/dates'
import type { SiteNotice } from '@/state/userRecord'
import { handlers, type Call } from '../../core/area'
import { catchUp, moveClock, seconds } from '../../core/clock'
import { db } from '../../core/db'
import { operator } from '../../core/operator'
import '../../core/server'
import {
  at,
  FAN,
  FINANCE,
  form,
  FRIEND,
  goods,
  HEAD,
  launch,
  OTHER_HEAD,
  PLANNER,
} from '../../testing'
import { projectOf } from '../funding/projects'
import { findTicket, reject, rule } from '../help/tickets'
import { market } from '../market/goods'
import { cards, POSTCARD_ID } from '../plaza/cards'
import { resources } from '../resource/resources'
import { findJob } from '../skill/skill'
import { stationOfUser } from '../station/stations'
import { changeOrder, findOrder, findOrders, ordersOfKind, redeem, type Order } from './orders'

/** Everybody who waits or has to act is notified, with a link to the page where they act. */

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

/** Lets all sales and tasks of the sample data end, so that they cause no notices during the test. */
const endSamples = () => [30, 30].forEach(pass)

const way = { paytype: 1, channel: 'alipay' }
const buy = (who: number, path: string, body: object) =>
  redeem(call<OrderCharge>(who, path, { ...way, ...body }).charge)

/** Offers goods of the station's head, and pays the given bids. */
async function offer(optype: number, ...bids: [who: number, bid: object][]) {
  endSamples()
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
  for (const [who, bid] of bids) {
    const address = { id: who === FAN ? 401 : 403 }
    buy(who, '/market/mine/build', { goodsid, address, ...bid })
  }
  return goodsid
}

/** Pays the deposit for goods as a fan, then sets their balance as the station. */
async function deposit(meanwhile: (id: number) => void = () => {}) {
  const yyaid = await launch({ goods: [{ ...goods, price: '20', isprepaid: 1 }], isaddress: 0 })
  const [item] = projectOf(yyaid).goods
  buy(FAN, '/idols/join/build', { yyaid, items: [{ id: item!.id, nums: 1 }] })
  const [order] = ordersOfKind(KIND.FUNDING)
  meanwhile(order!.id)
  call(HEAD, '/idols/mine/setprepaied', { id: yyaid, goods: { [item!.id]: '30' } })
  return order!
}
const paidDeposit = async () => buy(FAN, '/idols/join/prepaid', { orderid: (await deposit()).id })

const depositOrder = () => findOrders(({ note }) => !!note?.balance)[0]!

/** Pays for a placement from the funds of a project that waits for its supervisors. */
function payFromFunds(who: number) {
  call(HEAD, '/idols/teamer/isnotify', { issafe: 1 })
  const [project] = call<{ list: { id: number }[] }>(HEAD, '/idols/payment/projects').list
  const { id } = resources.list.find(({ title }) => title.includes('天河路'))!
  const day = dateStr(seconds() + 3 * DAY, 'Y/m/d')
  const items = [{ id, reserve: `${day}~${day}`, nums: 1 }]
  call(who, '/resource/order/build', { paytype: 8, channel: 'prjpay', yyaid: project!.id, items })
}

/** Launches a battle that another station leads. */
async function fight() {
  const battle = { ostype: 2, pkgroup: 'battle01' }
  const leader = await launch(battle, OTHER_HEAD)
  return { leader, member: await launch(battle) }
}

/** Posts a task as a fan and pays its deposit. */
function post() {
  const about = { title: '生日海报', desc: '竖版', ads: '/upfile/a.png', ostype: 3, price: '100' }
  const expire = dateStr(seconds() + DAY, 'Y-m-d h:i:s')
  const { id: taskid } = call<{ id: number }>(FAN, '/skill/doTask', { ...about, expire })
  buy(FAN, '/skill/task/build', { taskid, amount: 100 })
  return taskid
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

test.each<
  [event: string, prepare: () => unknown, happens: (prepared: never) => unknown, heard: string[]]
>([
  [
    'an auction ends',
    () => offer(AUCTION, [FAN, { amount: 12 }], [FRIEND, { amount: 20 }]),
    () => pass(8),
    [`FAN 竞拍结束 ${MARKET}`, `FRIEND 恭喜您获得宝贝 ${MARKET}`, `HEAD 宝贝已售出 ${OWN_GOODS}`],
  ],
  [
    'an auction of a station ends without refunds',
    async () => {
      endSamples()
      const expire = dateStr(seconds() + DAY, 'Y-m-d h:i')
      const terms = { ostype: 3, amount: '100', isaddress: 0, isrefunds: 0, expire }
      const item = { ...goods, price: '10', store: '1', maxbuy: '' }
      const yyaid = await launch({ ...terms, goods: [item] })
      buy(FAN, '/idols/auction/build', { yyaid, nums: 0 })
      buy(FRIEND, '/idols/auction/build', { yyaid, nums: 2 })
    },
    () => pass(1),
    ['FAN 竞拍结束 /pages/idols/detail', 'FRIEND 竞拍成功 /pages/idols/detail'],
  ],
  [
    'a draw ends below its minimum amount',
    () => offer(DRAW, [FAN, { nsize: 2 }], [FRIEND, { nsize: 1 }]),
    () => [pass(8), pass(1)],
    [`HEAD 请决定是否发货 ${OWN_GOODS}`],
  ],
  [
    'the seller of such a draw doesn’t decide',
    async () => {
      await offer(DRAW, [FAN, { nsize: 2 }], [FRIEND, { nsize: 1 }])
      pass(8)
    },
    () => pass(15),
    [`FAN 订单已退款 ${MARKET}`, `FRIEND 订单已退款 ${MARKET}`, `HEAD 订单已退款 ${OWN_GOODS}`],
  ],
  [
    'a placement that a station pays from its funds is no longer available',
    () => {
      endSamples()
      payFromFunds(HEAD)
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
    'an administrator is removed while supervisors decide about their placement',
    () => {
      call(HEAD, '/idols/teamer/edituser', { userid: FINANCE, role: 1, access: ['F003'] })
      payFromFunds(FINANCE)
      call(HEAD, '/idols/teamer/isnotify', { issafe: 0 })
    },
    () => call(HEAD, '/idols/teamer/deluser', { userid: FINANCE }),
    ['HEAD 应援订单已转给您 /pages/resource/order', 'HEAD 提现失败 /pages/idols/withdraw'],
  ],
  [
    'staff refuse a project',
    () => call<{ id: number }>(PLANNER, '/idols/apply', form).id,
    (id: number) => operate('projects', '拒绝', id),
    ['HEAD', 'PLANNER'].map((who) => `${who} 活动审核未通过 /pages/idols/waiting`),
  ],
  [
    'the leader of a battle moves its end',
    fight,
    ({ leader: id }) => call(OTHER_HEAD, '/idols/pkgroup/setexpire', { id, expire: at(48) }),
    ['HEAD', 'PLANNER'].map((who) => `${who} 组队PK时间已修改 /pages/idols/waiting`),
  ],
  [
    'the leader of a battle removes a project',
    fight,
    ({ leader: id, member }) => call(OTHER_HEAD, '/idols/pkgroup/quitforce', { id, ids: [member] }),
    ['HEAD', 'PLANNER'].map((who) => `${who} 已被移出组队PK /pages/idols/waiting`),
  ],
  [
    'a member of a station refuses a refund',
    () => {
      const { id } = supported()
      call(FAN, '/idols/refund/apply', { id, remark: '不想要了' })
      stationOfUser(HEAD)!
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
    'staff set the freight',
    () => changeOrder(custom(), { status: PAID, items: [{ ...custom().items[0]!, attchs: {} }] }),
    () => operate('freight', '定运费', custom().items[0]!.id!),
    ['FAN 请支付运费 /pages/market/order'],
  ],
  [
    'staff refund a service in progress',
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
  [
    'customer service rules for the buyer',
    () => reject(dispute(), '已经寄出'),
    () => rule(dispute(), true, '支持买家'),
    [`FRIEND 订单已退款 ${MARKET}`, `FAN 订单已退款 ${OWN_GOODS}`],
  ],
  [
    'a buyer contests the seller’s refusal',
    () => reject(dispute(), '已经寄出'),
    () => call(FRIEND, '/hcenter/event/notify', { eventid: dispute().id }),
    ['FAN 买家申请客服裁决 /pages/helpcenter/state_detail'],
  ],
  [
    'customer service replies to a refund dispute',
    () => {},
    () => operate('tickets', '回复', dispute().id),
    ['FAN', 'FRIEND'].map((who) => `${who} 客服已回复您的工单 /pages/helpcenter/state_detail`),
  ],
  [
    'an auction ends without a bid',
    () => offer(AUCTION),
    () => [pass(8), pass(1)],
    [`HEAD 宝贝未售出 ${OWN_GOODS}`],
  ],
  [
    'staff block goods with a payment',
    () => offer(DRAW, [FAN, { nsize: 1 }]),
    (id: number) => operate('market', '屏蔽', id),
    [`FAN 订单已退款 ${MARKET}`, `HEAD 宝贝已被屏蔽 ${OWN_GOODS}`],
  ],
  [
    'a parcel counts as received after 15 days',
    async () => {
      const goodsid = await offer(FIXED_PRICE, [FAN, {}])
      call(HEAD, '/market/mine/logistics', { goodsid, express: 'shunfeng', trackno: 'SF1225' })
    },
    () => pass(15),
    ['HEAD 货款已到账 /pages/mine/wallet'],
  ],
  [
    'the winner of an auction changes the address on the first of two payments',
    async () => {
      const bids = [12, 15].map((amount): [number, object] => [FAN, { amount }])
      const goodsid = await offer(AUCTION, ...bids)
      pass(8)
      return ordersOfKind(KIND.MARKET).findLast(({ refid }) => refid === goodsid)!.id
    },
    (id: number) => call(FAN, '/user/order/editaddress', { id, address: { id: 402 } }),
    [`HEAD 收货地址已修改 ${OWN_GOODS}`],
  ],
  [
    'a supporter changes the address',
    () => {},
    () => {
      const { id } = supported()
      call(FAN, '/user/order/editaddress', { id, address: { id: 402 } })
    },
    ['HEAD', 'FINANCE'].map((who) => `${who} 收货地址已修改 /pages/idols/waiting`),
  ],
  [
    'a refund is refused after the balance has been set',
    () => deposit((id) => call(FAN, '/idols/refund/apply', { id, remark: '不想要了' })),
    ({ id, refid: yyaid }: Order) => call(HEAD, '/idols/refund/reject', { yyaid, orderids: [id] }),
    [
      'FAN 退款申请已结束 /pages/idols/order',
      'FAN 请补定金差价 /pages/idols/order',
      'FINANCE 退款申请已结束 /pages/idols/refund',
    ],
  ],
  [
    'a fan pays a deposit after the balance has been set',
    deposit,
    ({ refid: yyaid, items: [item] }: Order) =>
      buy(FRIEND, '/idols/join/build', { yyaid, items: [{ id: item!.itemid, nums: 1 }] }),
    ['付款成功', '请补定金差价'].map((title) => `FRIEND ${title} /pages/idols/order`),
  ],
  [
    'a deposit is refunded with its balance',
    paidDeposit,
    () => operate('orders', '退款', depositOrder().id),
    [
      'FAN 订单已退款 /pages/idols/order',
      'HEAD 订单已退款 /pages/idols/refund',
      'FINANCE 订单已退款 /pages/idols/refund',
    ],
  ],
  [
    'a fan adds the address for a reward of a station',
    () => {},
    () => {
      const { id } = cards.held.find(({ vcardid }) => vcardid === POSTCARD_ID)!
      for (const address of [403, 403]) {
        call(FRIEND, '/square/mine/setVcardShip', { id, address: { id: address } })
      }
    },
    ['HEAD', 'PLANNER'].map((who) => `${who} 有福利品待发货 /pages/mine/station/square/express`),
  ],
  [
    'a task ends before anybody was hired',
    () => [endSamples(), post()],
    () => [pass(1), pass(1)],
    ['FAN 任务已过期 /pages/skill/order'],
  ],
  [
    'the owner of a task raises its price',
    () => {
      const taskid = post()
      const { datas: shop } = call<{ datas: { id: number } }>(HEAD, '/skill/getServiceDetail')
      call(HEAD, '/skill/task/accept', { taskid })
      call(FAN, '/skill/task/doconfirm', { taskid, merchantid: shop.id })
      return taskid
    },
    (taskid: number) => buy(FAN, '/skill/task/build', { taskid, amount: 20 }),
    ['FAN 付款成功 /pages/skill/order_detail', 'HEAD 任务已加价 /pages/skill/order'],
  ],
  [
    'pomelos are shipped',
    () => {},
    () => operate('pomelos', '发货', 2),
    ['FAN 订单已发货 /pages/activity/welfare/orders'],
  ],
  [
    'the warehouse completes an order',
    () => {},
    () => operate('warehouse', '完成', 9102),
    ['FAN Kiv货站已处理完成 /pages/mine/kmall'],
  ],
  [
    'the head of a station adds a member',
    () => {},
    () => call(HEAD, '/idols/teamer/adduser', { userid: FAN, role: 1, access: [] }),
    ['FAN 您已加入粉丝站 /pages/mine/station/index'],
  ],
])('%s', async (_, prepare, happens, heard) => {
  const prepared = await prepare()
  const people = Object.entries(PEOPLE).map(([name, who]) => ({
    name,
    who,
    before: noticesOf(who).length,
  }))
  await happens(prepared as never)
  const told = people.flatMap(({ name, who, before }) =>
    noticesOf(who)
      .slice(0, -before || undefined)
      .map(({ title, link }) => `${name} ${title} ${link!.split('?')[0]}`),
  )
  expect(told.sort()).toEqual(heard.sort())
})

test('each participant of a draw gets one notice about its result', async () => {
  const shares = [FAN, FAN, FRIEND, FRIEND].map((who): [number, object] => [who, { nsize: 3 }])
  await offer(DRAW, ...shares)
  pass(8)
  const results = [FAN, FRIEND]
    .flatMap(noticesOf)
    .filter(({ title, msg }) => title !== '付款成功' && msg.includes('「旧画册」'))
  expect(results.map(({ title }) => title).sort()).toEqual(['恭喜您获得宝贝', '随缘送已开奖'])
})
