/*
 * Holds the offers and acts of the coin plaza and hands out items for coins. An offer is also the
 * gift that its buyer receives, so exchange() and draw() pass it straight to give(), which makes a
 * card from it. Both debit the coins first, then raise cnums and give the card. Exchanges record
 * the offer's id on the card, and the limits are counted from those cards; game prizes carry no
 * such id.
 */
import { dateStr, HOUR } from '@/libs/core/dates'
import { AUCTION, LOTTERY, type PlazaAct, type PlazaItem } from '@/state/squareRecord'
import { number, refuse } from '../../core/area'
import { seconds } from '../../core/clock'
import { art, nextId, records, type UserRecord } from '../../core/db'
import { joinedBy } from '../star/stars'
import { debitCoins } from '../user/wallet'
import { cards, discountCard, give, POSTCARD, POSTCARD_ID, thing, type Gift } from './cards'

/** Items and events of the coin plaza. */

export interface Offer extends PlazaItem, Gift {
  ostype: Gift['ostype']
  /**
   * Days that the card stays valid once given, not the end of the offer, which isexpire marks.
   */
  expire: number
  /** The fan station that offers the item, or 0 for the plaza itself. */
  stationid: number
}

const sampleThing = (name: string, emoji: string) => thing(name, art(emoji, '600x400'))

/**
 * Fields in more override the defaults, even the id: the postcard must keep POSTCARD_ID, because
 * the sample cards in cards.ts refer to it.
 */
export const offer = (
  gift: Gift,
  tagid: number,
  cashcoins: number,
  csize: number,
  more: Partial<Offer> = {},
): Offer => ({
  ...gift,
  id: nextId('offer', 901),
  tagid,
  cashcoins,
  csize,
  cnums: 0,
  climit: 0,
  ulimit: 0,
  lscore: 0,
  starid: 0,
  desc: `<p>${gift.name}，兑换后可在「我的卡片」查看。</p>`,
  attchs: { thumbs: [] },
  sharetext: `我在Kiv币广场看中了「${gift.name}」，一起来兑换吧`,
  isexpire: 0,
  stationid: 0,
  ...more,
})

/**
 * Settling an auction relies on goods being set. Lotteries need none, as their prizes come from
 * the offers.
 */
export interface Act extends PlazaAct {
  /** Prize of an auction. */
  goods?: Gift
}

/**
 * Hours count from the moment the records are built: [-24, 72] started a day ago and ends in three
 * days.
 */
const act = (
  ostype: number,
  title: string,
  emoji: string,
  price: number,
  hours: [from: number, to: number],
  more: Partial<Act> = {},
): Act => ({
  id: nextId('act', 61),
  ostype,
  title,
  ads: art(emoji, '706x318'),
  desc: `<p>${title}</p>`,
  price,
  start: seconds() + hours[0] * HOUR,
  expire: seconds() + hours[1] * HOUR,
  joins: 0,
  step: 0,
  nsize: 1,
  incre: 10,
  isrefunds: 0,
  refundRatio: 0,
  sharetext: title,
  ...more,
})

/**
 * A stationid other than 0 also keeps these items out of the game prizes.
 */
const ofStation = {
  stationid: 801,
  starid: 1,
  desc: '<p>由站子寄出，兑换后可在「我的卡片」查看。</p>',
}

/**
 * Order matters in acts: ids count up from 61, and the sample bids in auctions.ts belong to act
 * 62, the second one. Among the offers, one is sold out (80 of 80) and one has ended.
 */
export const plaza = records(() => ({
  offers: [
    offer(discountCard('应援九折卡', 2, 10, { ustype: 2, mamount: 50 }), 1, 60, 200, { cnums: 37 }),
    offer(discountCard('全场十元卡', 1, 10, { lamount: 100 }), 1, 120, 100, { ulimit: 2 }),
    offer(discountCard('提现手续费五折卡', 2, 50, { ustype: 1 }), 1, 30, 300, { cnums: 112 }),
    offer(discountCard('技能五元卡', 1, 5, { ustype: 4, lamount: 30 }), 1, 50, 80, { cnums: 80 }),
    offer(discountCard('集市三元卡', 1, 3, { ustype: 6, lamount: 30 }), 1, 60, 200, {
      cnums: 64,
      climit: 20,
    }),
    offer(discountCard('商城八五折卡', 2, 15, { ustype: 7, mamount: 30 }), 1, 90, 60),
    offer(sampleThing('星河帆布包', 'handbag'), 2, 680, 30, { cnums: 12 }),
    offer(sampleThing('追星手账本', 'notebook'), 2, 360, 50, { cnums: 21, ulimit: 1 }),
    offer(sampleThing('便携应援灯', 'flashlight'), 2, 990, 10, { cnums: 9 }),
    offer(sampleThing('去年的台历', 'spiral-calendar'), 2, 60, 20, { cnums: 6, isexpire: 1 }),
    offer(POSTCARD, 3, 80, 100, { ...ofStation, id: POSTCARD_ID, cnums: 3 }),
    offer(sampleThing('林夏签名海报', 'framed-picture'), 3, 880, 5, { ...ofStation, lscore: 700 }),
  ],
  acts: [
    act(LOTTERY, '翻牌赢应援好礼', 'joker', 10, [-48, 240], { joins: 326 }),
    act(AUCTION, '林夏演唱会前排手幅', 'scroll', 50, [-24, 72], {
      goods: sampleThing('林夏演唱会前排手幅', 'scroll'),
      desc: '<p>林夏杭州站内场第二排的同款手幅，演出当晚由站子收回，保存完好。</p><p>竞拍结束后 7 天内寄出。</p>',
      joins: 5,
      isrefunds: 1,
      refundRatio: 80,
    }),
    act(AUCTION, '限定专辑(全新未拆)', 'optical-disk', 100, [24, 96], {
      goods: sampleThing('限定专辑(全新未拆)', 'optical-disk'),
      desc: '<p>《盛夏》首批限定版，带编号和手写歌词卡，一共三张。</p>',
      nsize: 3,
    }),
    act(LOTTERY, '春日翻牌', 'tulip', 5, [-900, -700], { joins: 1208 }),
  ],
  /** Number of games played so far. */
  draws: 0,
}))

export const actOf = (id: unknown) =>
  plaza.acts.find((row) => row.id === number(id)) ?? refuse('该活动不存在')

/**
 * Stock still available: csize is the total and cnums the part given out, so 200 and 37 leave 163.
 */
const left = ({ csize, cnums }: Offer) => csize - cnums

/** Possible prizes of the games: the plaza's own items that are in stock. */
export const prizes = () =>
  plaza.offers.filter((item) => !item.stationid && !item.isexpire && left(item) > 0)

/** Exchanges an item for coins, within its limits. */
export function exchange({ id: userid }: UserRecord, item: Offer) {
  // Includes the cards of all users. Prizes won in games have no vcardid and so don't count
  // towards the limits.
  const sold = cards.held.filter(({ vcardid }) => vcardid === item.id)
  // Compares calendar days, so the daily limit starts afresh at midnight rather than after 24
  // hours.
  const today = sold.filter(({ stime }) => dateStr(stime) === dateStr(seconds()))
  const score = joinedBy(userid).find(({ starid }) => starid === item.starid)?.ltscore ?? 0
  if (item.isexpire) refuse('该物品的兑换已经结束')
  if (left(item) < 1) refuse('当前库存不足，无法兑换')
  // The score must exceed lscore: for 700, a score of 700 is refused and 701 passes. A user who
  // hasn't joined the star has 0.
  if (item.lscore && Number(score) <= item.lscore) refuse('您的真爱值未达标，无法购买')
  // climit is shared by all users for the day, while ulimit covers everything this user has ever
  // exchanged.
  if (item.climit && today.length >= item.climit) refuse('今日兑换数量已达上限')
  if (item.ulimit && sold.filter((card) => card.userid === userid).length >= item.ulimit) {
    refuse('您的兑换数量已达上限')
  }
  // Comes after every check and before the stock changes: it throws if the balance is too low, and
  // then nothing has been altered.
  debitCoins(userid, item.cashcoins, `兑换「${item.name}」`)
  item.cnums++
  give(userid, item, item.id)
}

/** Plays a game for coins. Every second one wins, so that tests can rely on the result. */
export function draw({ id: userid }: UserRecord, coins: number, remark: string): Offer | undefined {
  debitCoins(userid, coins, remark)
  const choice = prizes()
  // An even count wins. The index uses the count after the increment, so the first game takes
  // choice[1] and the third choice[3], wrapping around at the end. With no prizes in stock the
  // index is NaN and the game is lost.
  const goods = plaza.draws++ % 2 ? undefined : choice[plaza.draws % choice.length]
  if (!goods) return undefined
  goods.cnums++
  give(userid, goods)
  return goods
}
