import type { TypedCode } from '@/areas/account/accountService'
import { APIPATH, Storage } from '@/libs/config'
import { ask, call, showRefusal, showToast, succeeded, type Amount } from '@/libs/core'
import { openPage, pageUrl } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import type { Address, Advert, SentIdCard, Station } from '@/state/userSrv'
import type { OrderCharge, OrderRecord, RemarkField } from './orderRecord'

/** Service calls about orders and what many areas share. */

/** The adverts of a place: 1 splash, 3 home carousel, 4 home banner. False when they don't come. */
export async function ads(ostype: number): Promise<Advert[] | false> {
  const reply = await ask<{ ads: Advert[] }>(APIPATH.ads_lists, { ostype })
  return succeeded(reply) && (reply.ads ?? [])
}

/* Reading an order says nothing when it fails: the page shows that there is none. */

async function readOrder(path: string, body: object): Promise<OrderRecord | false | undefined> {
  const reply = await ask<{ order?: OrderRecord }>(path, body, { ofUser: true })
  return succeeded(reply) && reply.order
}

/** One of the user's orders; `issegs` says whether it lies in the archive. */
export const myOrder = (place: { id: number; issegs: number }) =>
  readOrder(APIPATH.user_myorder, place)

export const orderDetail = (ordersn: string) => readOrder(APIPATH.user_orddetail, { s: ordersn })

/** The order behind a payment certificate; its key is three numbers with ";" between them. */
export const paycertify = (body: { s: string }) => readOrder(APIPATH.user_paycertify, body)

/* Changes give whether they were made, and show why not. */

const change = async (path: string, body: object, fail: string | false) =>
  !!(await call(path, body, { fail }))

/** Deletes an order that was never paid. `s` is its id, its owner and `issegs`, a ";" after each. */
export const doDelete = (body: { s: string }) => change(APIPATH.user_orderdelete, body, false)

export async function editAddress(body: { id: number; address: Address }): Promise<boolean> {
  const done = await change(APIPATH.user_orderaddress, body, '网络抖了一下,请重试.')
  if (done) showToast('订单配送地址编辑成功!')
  return done
}

export async function setOrderRemark(body: {
  id: number
  remark: string
  remarks: RemarkField[]
}): Promise<boolean> {
  const done = await change(APIPATH.user_oremark, body, '网络抖了一下,请重试.')
  if (done) showToast('订单备注修改成功!')
  return done
}

export const applyRefunds = (id: number, remark: string) =>
  change(APIPATH.idols_applyrefund, { id, remark }, '网络出现了波动,请重试')

export const cancelRefunds = (id: number) =>
  change(APIPATH.idols_cancelrefund, { id }, '网络出现了波动,请重试')

/** Changes the wish of a wish-box order, and how its buyer can be reached. */
export const changeWish = (body: { id: number; remark: string; weixin: string; phone: string }) =>
  change('/wishs/dosave', body, '网络发送抖动,请重试.')

/** Asks for money out of the wallet. Without an answer it stays silent: it may have been made. */
export async function walletDeposit(body: {
  amount: Amount
  remark: string
  vcardid: number
}): Promise<boolean> {
  const reply = await ask(APIPATH.wallet_deposit, body)
  if (succeeded(reply)) return true
  if (reply) showRefusal(reply, '网络抖动了一下,请重试.')
  return false
}

/* Payout accounts. A field that stays as it is goes out empty. */

/** The user's own real-name record, in full; null without one. */
export async function smIdCard(): Promise<SentIdCard | null> {
  const reply = await ask<{ data?: SentIdCard }>(APIPATH.certify_idcard, {}, { ofUser: true })
  return (succeeded(reply) && reply.data) || null
}

interface Bank {
  bankname: string
  bankno: string
}

export const smBank = (body: Bank) => change(APIPATH.certify_bank, body, '网络出现抖动,请重试')

export interface PayoutChange extends TypedCode, Bank {
  alipay: string
  aliname: string
}

/** Changes where withdrawals are paid to. */
export const smPayment = (body: PayoutChange) =>
  change(APIPATH.certify_payment, body, '网络出现抖动,请重试')

/* Fan stations; `sid` is the station. */

/** How many subscribe to a station, and what it has done. */
export interface StationStats {
  subscribs: number
  activitys: number
}

export async function doSiteStats(body: {
  sid: number
}): Promise<StationStats | false | undefined> {
  const reply = await ask<{ stats?: StationStats }>(APIPATH.site_stats, body)
  return succeeded(reply) && reply.stats
}

/** Subscribes to a station (1) or no longer (0); `refid` is its owner. */
export const doSubscrib = (body: { status: 0 | 1; sid: number; refid: number }) =>
  change(APIPATH.site_subscrib, body, false)

export const doEditSite = (body: { sid: number } & Pick<Station, 'name' | 'avatar' | 'desc'>) =>
  change(APIPATH.site_editinfo, body, '网络出现抖动,请重试')

/* Payment */

interface Channel {
  /** Id and code of the payment channel. */
  paytype: number
  channel: string
}

/** Orders coins. Gives whatever the service answered; its caller shows a refusal. */
export async function buildOrder(
  body: Channel & { remark: string; goodsid: number; nsize: Amount },
): Promise<OrderCharge | null> {
  return (await ask<OrderCharge>('/payment/build', body)) ?? null
}

/** Asks for a fresh charge, with which an unpaid order is paid. */
export async function doContinuePay(
  body: Channel & { orderid: number | string },
): Promise<OrderCharge | false> {
  const reply = await call<OrderCharge>(APIPATH.user_conpay, body, { fail: '网络发送抖动,请重试.' })
  return reply ?? false
}

/* Chat */

/** What a chat is about: a skill task, a skill service, goods of the market. */
const TASK = 1
const SERVICE = 2
const GOODS = 3

/** Whom the person wants to talk to (`userid`), and about what. */
export interface ChatItem {
  userid: number
  id: number
  idstr?: string
  title?: string
  ads?: string
  price?: Amount
  amount?: Amount
}

/** The other party, as the service or the conversation list gives them. */
export interface ChatUser {
  nick?: string
  avatar?: string
}

/** What the chat page finds in the storage when it opens. */
export interface ChatHandoff {
  userid: number
  touser: ChatUser | null
  reftype: number
  refid: number
  goods?: { title?: string; ads?: string; price: string; link: string; reftype: number }
}

/** The price as it came; nothing for an item without one. */
const priceText = (label: string, price: Amount = '') => (price === '' ? '' : `${label}￥${price}`)

/** The card over the chat, with the price and the page of what is talked about. */
function chatGoods(reftype: number, { idstr, title, ads, price, amount }: ChatItem) {
  const cards: Record<number, { path: string; price: string }> = {
    [TASK]: {
      path: '/pages/skill/detail_task',
      price: priceText('预付款', Number(amount) > 0 ? amount : price),
    },
    [SERVICE]: { path: '/pages/skill/detailv2', price: priceText('预付款', price) },
    [GOODS]: { path: '/pages/market/detail', price: priceText('价格', amount) },
  }
  const card = cards[reftype]
  if (!card) return undefined
  const link = idstr ? pageUrl(card.path, { idstr }) : ''
  return { title, ads, price: card.price, link, reftype }
}

async function findUser(userid: number): Promise<ChatUser | null> {
  const reply = await ask<{ touser?: ChatUser }>(APIPATH.webim_touser, { userid })
  return (succeeded(reply) && reply.touser) || null
}

/** Opens the chat with somebody about a task, a service or goods. */
export async function go2Chat(reftype: number, item: ChatItem, touser?: ChatUser | null) {
  const { userid, id: refid } = item
  const handoff: ChatHandoff = {
    userid,
    touser: touser || (await findUser(userid)),
    reftype,
    refid,
    goods: chatGoods(reftype, item),
  }
  setStorage(Storage.onChatUser, handoff)
  openPage('/pages/chat/detail')
}
