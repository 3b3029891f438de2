/*
 * Generates the stored orders of three sample users, 30 each and three days apart, going back from
 * the present. A running index picks the kind and the state of each order by remainder, so the mix
 * is the same on every run. The general fields come first and the kind's own values are laid over
 * them. At the end one unpaid order gets a discount card, which changes it in place.
 */
import { KIND, PAID, UNPAID, type OrderLine } from '@/areas/order/orderRecord'
import { dateStr, DAY } from '@/libs/core/dates'
import { addMoney, timesMoney } from '@/libs/core/money'
import { daysBack, seconds } from '../../core/clock'
import { art, idOf, nextId } from '../../core/db'
import { sendParcel } from '../../core/parcels'
import { discountCard, freeCards, give, reserveCard } from '../plaza/cards'
import { placementNeeds } from '../resource/placementNeeds'
import { addressText, sampleAddress } from '../user/addresses'
import { orderNumber } from './orderNumber'
import type { StoredOrder } from './orders'

/** Orders of the sample users, of every kind. */

const SUBWAY = 1

interface Sample {
  optype: number
  title: string
  emoji: string
  price: number
  /** Whether it is delivered as a parcel. */
  ships?: boolean
  order?: Partial<StoredOrder>
  line?: Partial<OrderLine>
}

const remarks = (fields: [name: string, value: string, isempty: number][]) =>
  JSON.stringify(fields.map(([name, value, isempty]) => ({ name, value, isempty })))

/**
 * The position of a kind matters, since it is paired with the entry of STATES at the same index.
 * Kiv币充值 stands at 4, where the state is 0, so it becomes the first unpaid order and the one that
 * useCard gives its recharge card to.
 */
const kinds: Sample[] = [
  {
    optype: KIND.RESOURCE,
    title: '地铁灯箱 · 人民广场站',
    emoji: 'metro',
    price: 4800,
    line: { attchs: placementNeeds(SUBWAY) },
  },
  {
    optype: KIND.FUNDING,
    title: '林夏 25 岁生日 · 地铁灯箱应援',
    emoji: 'birthday-cake',
    price: 59,
    // Refers to the first sample project and its first goods.
    order: {
      refid: 1,
      isrefunds: 1,
      remarks: remarks([
        ['微博ID', '小满今天追星了吗', 0],
        ['想对林夏说的话', '', 1],
      ]),
    },
    ships: true,
    line: { itemid: 1, name: '礼包 A：手幅 + 小卡' },
  },
  {
    optype: KIND.MARKET,
    title: '演唱会限定小熊',
    emoji: 'teddy-bear',
    price: 88,
    order: { remark: '麻烦多包一层气泡膜' },
    line: { idstr: 'bear-8f2' },
  },
  {
    optype: KIND.CUSTOM,
    title: '定制手幅 50 条',
    emoji: 'scroll',
    price: 175,
    ships: true,
    line: { spuid: 4, desc: JSON.stringify({ remark: '底色用向日葵黄' }) },
  },
  {
    optype: KIND.COINS,
    title: 'Kiv币充值',
    emoji: 'coin',
    price: 100,
    order: { amount: 98, premoney: 2, note: { coins: 1150 } },
    line: { name: '1150 Kiv币（含赠送150）' },
  },
  {
    optype: KIND.SERVICE,
    title: '应援海报设计',
    emoji: 'artist-palette',
    price: 120,
    line: { idstr: 'poster-31c' },
  },
  {
    optype: KIND.TASK,
    title: '生日视频剪辑',
    emoji: 'clapper-board',
    price: 260,
    line: { idstr: 'video-77a' },
  },
  {
    optype: KIND.CHARITY,
    title: '山区图书角',
    emoji: 'books',
    price: 20,
    order: { refid: 8 },
    line: { itemid: 8 },
  },
  {
    optype: KIND.MALL,
    title: '官方应援灯',
    emoji: 'light-bulb',
    price: 129,
    ships: true,
    order: {
      refid: 9,
      isrefunds: 1,
      remark: '生日前收到就好',
      remarks: remarks([['刻字', 'LX0520', 0]]),
    },
    line: { yyaid: 9 },
  },
  { optype: KIND.WISH, title: '许愿盒', emoji: 'shooting-star', price: 9.9 },
  { optype: KIND.PETS, title: '流浪猫口粮', emoji: 'cat-face', price: 15 },
]
/** One entry per order, in turn. There are fewer states than kinds, so that each kind appears in several states. */
const STATES = [1, 1, 3, 2, 0, -1, 1]

/** Returns the address, and the parcel if it has been sent. */
function delivery(userid: number, stime: number, isSent: boolean): Partial<StoredOrder> {
  const sent = stime + 2 * DAY
  // Two days until dispatch plus 15 on the way make 17 days, the same limit after which segmentOf
  // archives an order. An arrived parcel therefore belongs to an archived order. For an unsent
  // parcel this value is ignored.
  const hasArrived = sent < seconds() - 15 * DAY
  const trackno = `SF14${stime}`
  return {
    attchs: addressText(sampleAddress(userid)),
    shipstatus: !isSent ? 0 : hasArrived ? 2 : 1,
    logistics: isSent ? [{ express: sendParcel('shunfeng', trackno, sent), trackno }] : [],
  }
}

function order(userid: number, index: number): StoredOrder {
  const { optype, title, emoji, price, ships, ...more } = kinds[index % kinds.length]!
  const id = nextId('order', 500001)
  const stime = daysBack((index + 1) * 3, id)
  /** Older support with a guarantee that can still be claimed. */
  const isGuaranteed = optype === KIND.FUNDING && index > 10
  // With 11 kinds, the guarantee applies to indexes 12 and 23. Index 12 would otherwise take
  // STATES[5], which is -1. Such an order has two pieces, so 2 × 59 = 118, and its premoney is 5%
  // of that, 5.9.
  const status = isGuaranteed ? PAID : STATES[index % STATES.length]!
  const nums = isGuaranteed ? 2 : 1
  const addtime = dateStr(stime, 'Y-m-d h:i:s')
  const line = {
    id: nextId('orderLine'),
    itemid: index + 1,
    name: title,
    ads: art(emoji),
    nums,
    amount: price * nums,
  }
  const day = (ahead: number) => dateStr(stime + ahead * DAY, 'Y/m/d')
  const days = { reserve: `${day(20)}~${day(22)}` }
  // The order of the spreads decides which value wins. The kind's own fields come after the
  // general ones, so the coins order ends up with an amount of 98 and a premoney of 2 instead of
  // 100 and 0. A kind's line likewise overrides itemid and name.
  return {
    id,
    ordersn: orderNumber(stime),
    optype,
    status,
    title,
    amount: price * nums,
    discount: 0,
    premoney: isGuaranteed ? timesMoney(price * nums, 0.05) : 0,
    channel: optype === KIND.FUNDING ? 'alipay' : 'alipaygs',
    stime,
    addtime,
    paytime: status === 0 || status === -1 ? '' : dateStr(stime + 9 + (id % 50), 'Y-m-d h:i:s'),
    userid,
    refid: index + 1,
    starid: 1,
    yyaid: 0,
    issegs: segmentOf(stime),
    // Unpaid sample orders can be paid for another day.
    ...(status === UNPAID && { until: seconds() + DAY }),
    // Some parcels haven't been sent yet.
    ...(ships && delivery(userid, stime, status === PAID && index % STATES.length !== 1)),
    ...more.order,
    items: [{ ...line, ...(optype === KIND.RESOURCE && days), ...more.line }],
  }
}

/** Uses a discount card for an unpaid order. The user gets it back when the order is deleted. */
function useCard(unpaid: StoredOrder) {
  const { userid, amount, id: orderid } = unpaid
  give(userid, discountCard('八元充值卡', 1, 8))
  // Takes the first free card, which is expected to be the one just given. The card is reserved
  // against the full amount, so the amount may only be reduced afterwards: a discount of 8 turns
  // 98 into 90.
  unpaid.discount = reserveCard(freeCards(userid, 0)[0]!.id, {
    userid,
    usage: 0,
    amount,
    use: `order/${orderid}`,
  })
  unpaid.amount = addMoney(amount, -unpaid.discount)
}

/** Older orders are archived. */
const RECENT = 17 * DAY
/**
 * Gives 1 for an archived order and 0 for a recent one; exactly 17 days still counts as recent.
 * The result is fixed when the order is created and stored in issegs.
 */
export const segmentOf = (stime: number) => Number(stime < seconds() - RECENT)

const USERS = ['小满', '一只栗子', '林夏应援站'].map(idOf)
const PER_USER = 30

export function sampleOrders(): StoredOrder[] {
  const table = USERS.flatMap((userid) =>
    Array.from({ length: PER_USER }, (_, index) => order(userid, index)),
  )
  // Relies on STATES containing a 0; without one there would be no order to pass on.
  useCard(table.find(({ status }) => status === 0)!)
  return table
}
