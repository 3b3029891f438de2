/*
 * Builds sample goods and ties them to orders of the sample users. One function fills short
 * descriptions up to full records, with times relative to now. The other two take such a list:
 * sampleStakes creates paid orders for a draw and an auction, while sampleSales rewrites existing
 * orders so that they refer to sold goods. They find their goods by title and by buyerid, so these
 * values have to agree with the tables here.
 */
import { DISPUTED } from '@/areas/help/ticketRecord'
import type { GoodsPlace, SaleMode } from '@/areas/market/marketRecord'
import { AUCTION, DRAW, FIXED_PRICE, IN_REVIEW, PUBLISHED } from '@/areas/market/marketRecord'
import { KIND, PAID, REFUNDING } from '@/areas/order/orderRecord'
import { DAY, HOUR } from '@/libs/core/dates'
import { seconds } from '../../core/clock'
import { art, db, idOf } from '../../core/db'
import { sendParcel } from '../../core/parcels'
import { openDispute } from '../help/tickets'
import { changeOrder, type Order } from '../order/orders'
import { paidBefore } from '../order/pastOrders'
import { addressText, sampleAddress } from '../user/addresses'
import type { Goods } from './goods'

/** Goods of the sample users. Some of them belong to sample orders. */

const FAN = idOf('小满')
const CHESTNUT = idOf('一只栗子')
const STATION = idOf('林夏应援站')

/** Category ids. */
const [ALBUM, CARD, LIGHT, BANNER, DOLL, CLOTHES, MAGAZINE, OTHER] = [1, 2, 3, 4, 5, 6, 7, 8]

/**
 * Whatever else a sample sets replaces a default in sampleGoods. There, emoji, more, ago and left
 * are used up to compute pictures, idstr and times, and don't reach the record under these names.
 */
interface Sample extends Partial<Goods> {
  title: string
  emoji: string
  desc: string
  categoryid: number
  /**
   * The meaning depends on optype: the price at a fixed price, the starting price in an auction,
   * and in a draw the sum that payments must reach for a winner to be drawn without the seller's
   * decision.
   */
  amount: number
  userid: number
  /** Days since the goods were published (`ago`), and until their sale ends (`left`). */
  ago: number
  /**
   * A negative number describes a sale that is already over: -3 puts the end three days before
   * now. Without a value, etime is 0.
   */
  left?: number
  /** Additional pictures. */
  more?: string[]
}

/**
 * Two samples share this object, and spreading a sample copies only the reference. Changing the
 * location of one of them in place would change the other's too.
 */
const shanghai: GoodsPlace = {
  isopen: 1,
  address: '上海市浦东新区锦绣路',
  point: { longitude: 121.55, latitude: 31.21 },
}

/** Returns the fields of goods whose parcel has arrived. */
function received(trackno: string, daysAgo: number): Partial<Goods> {
  // The samples pass 36 to 38 days, more than the 15 after which the clock in sales.ts completes a
  // sale. It skips them only because received is already set; otherwise it could credit the
  // seller.
  const sent = seconds() - daysAgo * DAY
  const express = sendParcel('shunfeng', trackno, sent)
  return { waybill: { express, expressco: 'shunfeng', trackno }, sent, received: true }
}

/**
 * The position decides the id: the first entry becomes 7001, the twelfth 7012. The sample
 * questions refer to goods by these ids, so an entry inserted further up would attach them to
 * other goods. The order also matters among the entries of one buyer, because sampleSales pairs
 * them with orders by position.
 */
const samples = (): Sample[] => [
  {
    title: '演唱会限定小熊',
    emoji: 'teddy-bear',
    desc: '去年上海场买的限定小熊，只拆封看过，吊牌还在。\n放在书架上一年，没有晒过太阳。',
    categoryid: DOLL,
    amount: 88,
    oprice: 129,
    postfee: 8,
    userid: CHESTNUT,
    ago: 9,
    status: 1,
    buyerid: FAN,
  },
  {
    title: '星河演唱会灯牌',
    emoji: 'light-bulb',
    desc: '亮度三档，电池换过新的。灯牌边角有一点磕碰，不影响使用。',
    categoryid: LIGHT,
    amount: 72,
    userid: STATION,
    ago: 45,
    status: 1,
    buyerid: FAN,
    ...received('SF1489203377215', 38),
  },
  {
    title: '林夏首专 · 签名版',
    emoji: 'optical-disk',
    desc: '首批签名版，带编号。',
    categoryid: ALBUM,
    amount: 260,
    userid: CHESTNUT,
    ago: 80,
    status: 1,
    buyerid: FAN,
  },
  {
    title: '生日应援手幅 2 条',
    emoji: 'scroll',
    desc: '应援站发的手幅，多拿了两条，原价转。',
    categoryid: BANNER,
    amount: 12,
    postfee: 6,
    userid: FAN,
    ago: 9,
    status: 1,
    buyerid: CHESTNUT,
  },
  {
    title: '巡演纪念卫衣 M 码',
    emoji: 't-shirt',
    desc: '买大了，试穿过一次，洗过晾干。',
    categoryid: CLOTHES,
    amount: 168,
    userid: STATION,
    ago: 44,
    status: 1,
    buyerid: CHESTNUT,
    ...received('SF1490077120034', 37),
  },
  {
    title: '拍立得相纸册',
    emoji: 'film-frames',
    desc: '能放 84 张小卡，封面有轻微划痕。',
    categoryid: CARD,
    amount: 35,
    userid: FAN,
    ago: 79,
    status: 1,
    buyerid: CHESTNUT,
  },
  {
    title: '限定小卡一套 12 张',
    emoji: 'flower-playing-cards',
    desc: '全套不拆卖，都有卡套。',
    categoryid: CARD,
    amount: 96,
    userid: CHESTNUT,
    ago: 8,
    status: 1,
    buyerid: STATION,
  },
  {
    title: '杂志内页写真 3 本',
    emoji: 'newspaper',
    desc: '同一期三本，封面不同。',
    categoryid: MAGAZINE,
    amount: 80,
    userid: FAN,
    ago: 43,
    status: 1,
    buyerid: STATION,
    ...received('SF1490411882907', 36),
  },
  {
    title: '粉丝见面会纪念徽章',
    emoji: 'reminder-ribbon',
    desc: '当天现场发的，没有戴过。',
    categoryid: OTHER,
    amount: 28,
    userid: CHESTNUT,
    ago: 78,
    status: 1,
    buyerid: STATION,
  },

  {
    title: '舞台同款吉他拨片',
    emoji: 'guitar',
    desc: '巡演成都场掉到台下的拨片，有当天的照片。\n起拍价 100 元，价高者得。',
    categoryid: OTHER,
    amount: 100,
    optype: AUCTION,
    userid: CHESTNUT,
    ago: 2,
    left: 5,
    more: ['musical-notes', 'camera-with-flash'],
    location: shanghai,
  },
  {
    title: '林夏生日限定玩偶',
    emoji: 'rabbit-face',
    desc: '一人一元就能参加，凑够就抽，送给有缘人。',
    categoryid: DOLL,
    amount: 60,
    optype: DRAW,
    userid: STATION,
    ago: 3,
    left: 4,
  },
  {
    title: '二专黑胶 · 全新未拆',
    emoji: 'musical-notes',
    desc: '多买了一张，塑封完好，可以当面交易。',
    categoryid: ALBUM,
    amount: 188,
    oprice: 239,
    userid: CHESTNUT,
    ago: 0.1,
    location: shanghai,
    more: ['optical-disk', 'headphone'],
  },
  {
    title: '应援棒 第二代',
    emoji: 'magic-wand',
    desc: '可以连场控，用过两场。送一副新电池。',
    categoryid: LIGHT,
    amount: 45,
    oprice: 99,
    postfee: 8,
    userid: STATION,
    ago: 0.4,
  },
  {
    title: '角落小熊挂件',
    emoji: 'bear',
    desc: '毛很软，挂在包上刚刚好。',
    categoryid: DOLL,
    amount: 22,
    postfee: 6,
    userid: FAN,
    ago: 0.6,
  },
  {
    title: '义卖 · 手绘明信片',
    emoji: 'framed-picture',
    desc: '自己画的八张明信片，卖出的钱都捐给山区图书角。',
    categoryid: OTHER,
    amount: 30,
    postfee: 5,
    isgysite: 1,
    starid: 1,
    userid: STATION,
    ago: 0.9,
    more: ['artist-palette', 'books'],
  },
  {
    title: '演唱会纪念毛巾',
    emoji: 'scarf',
    desc: '只在现场拿出来过，没有下过水。',
    categoryid: OTHER,
    amount: 25,
    userid: CHESTNUT,
    ago: 1.2,
  },
  {
    title: '透明卡册 A5',
    emoji: 'notebook-with-decorative-cover',
    desc: '带 30 张内页，能放 120 张小卡。',
    categoryid: CARD,
    amount: 18,
    userid: CHESTNUT,
    ago: 1.5,
  },
  {
    title: '周屿 首本写真集',
    emoji: 'open-book',
    desc: '书角有一点压痕，附赠海报一张。',
    categoryid: MAGAZINE,
    amount: 75,
    oprice: 118,
    userid: STATION,
    ago: 1.8,
  },
  {
    title: '应援色渔夫帽',
    emoji: 'billed-cap',
    desc: '均码，向日葵黄。',
    categoryid: CLOTHES,
    amount: 39,
    postfee: 8,
    userid: CHESTNUT,
    ago: 2.2,
  },
  {
    title: '签名拍立得 1 张',
    emoji: 'camera',
    desc: '签售会抽到的，带当天票根。',
    categoryid: CARD,
    amount: 320,
    userid: STATION,
    ago: 2.6,
  },
  {
    title: '手工串珠手链',
    emoji: 'gem-stone',
    desc: '巡演前和朋友一起串的，多了几条。可以选字母。',
    categoryid: OTHER,
    amount: 9.9,
    postfee: 6,
    userid: CHESTNUT,
    ago: 3,
  },
  {
    title: '灯牌收纳包',
    emoji: 'handbag',
    desc: '能装两块灯牌和一根应援棒，有肩带。',
    categoryid: LIGHT,
    amount: 32,
    userid: STATION,
    ago: 3.5,
  },
  {
    title: '限量熊猫公仔',
    emoji: 'panda',
    desc: '成都场限定，身高 40 厘米，抱着睡过，介意慎拍。',
    categoryid: DOLL,
    amount: 58,
    userid: CHESTNUT,
    ago: 4,
  },
  {
    title: '巡演海报 6 张',
    emoji: 'artist-palette',
    desc: '卷筒寄出，不折。六个城市各一张。',
    categoryid: OTHER,
    amount: 48,
    postfee: 10,
    userid: STATION,
    ago: 5,
  },
  {
    title: '首场演唱会票根',
    emoji: 'admission-tickets',
    desc: '内场第三排，留个纪念。',
    categoryid: OTHER,
    amount: 50,
    optype: AUCTION,
    userid: CHESTNUT,
    ago: 10,
    left: -3,
  },
  {
    title: '林夏同款耳机',
    emoji: 'headphone',
    desc: '九成新，盒子和说明书都在。',
    categoryid: OTHER,
    amount: 200,
    optype: AUCTION,
    userid: FAN,
    ago: 0.2,
    ischeck: IN_REVIEW,
  },
  {
    title: '巡演首站签名海报',
    emoji: 'star-struck',
    desc: '首站散场时签的，卷筒保存，没有折痕。',
    categoryid: OTHER,
    amount: 30,
    optype: AUCTION,
    userid: CHESTNUT,
    ago: 4.5,
    left: 2.5,
  },
  {
    title: '义卖 · 旧杂志 12 本',
    emoji: 'newspaper',
    desc: '搬家整理出来的，每一本都有林夏的专访。',
    categoryid: MAGAZINE,
    amount: 36,
    postfee: 8,
    isgysite: 1,
    starid: 1,
    userid: CHESTNUT,
    ago: 6,
  },
  {
    title: '义卖 · 练习室同款水杯',
    emoji: 'cup-with-straw',
    desc: '起拍价 20 元，拍到多少捐多少。',
    categoryid: OTHER,
    amount: 20,
    optype: AUCTION,
    isgysite: 1,
    starid: 2,
    userid: FAN,
    ago: 1,
    left: 6,
  },
]

/** Shares of the running draw, and bids in the newest auction, in their order of payment. */
const stakes: [phone: string, title: string, hoursAgo: number, amount: number][] = [
  ['13800000004', '林夏生日限定玩偶', 60, 10],
  ['13800000006', '林夏生日限定玩偶', 41, 6],
  ['13800000004', '巡演首站签名海报', 90, 30],
  ['13800000006', '巡演首站签名海报', 72, 45],
  ['13800000005', '巡演首站签名海报', 50, 52],
  ['13800000004', '巡演首站签名海报', 20, 28],
]

const FIRST_ID = 7001

/**
 * The sample is spread last, so that its own fields win over the defaults, such as ischeck for
 * goods in review. Times are rounded because ago and left can be fractions. A left of 0 skips the
 * calculation and gives an etime of 0. The id in base 36 ends idstr, so 7001 becomes
 * teddy-bear-5eh.
 */
export const sampleGoods = (): Goods[] =>
  samples().map(({ emoji, more = [], ago, left = 0, ...sample }, index) => ({
    id: FIRST_ID + index,
    idstr: `${emoji}-${(FIRST_ID + index).toString(36)}`,
    optype: FIXED_PRICE as SaleMode,
    ads: art(emoji, '750x500'),
    thumbs: more.map((name) => art(name, '750x750')),
    video: '',
    oprice: 0,
    postfee: 0,
    isgysite: 0,
    starid: 0,
    location: null,
    ischeck: PUBLISHED,
    remark: '',
    status: 0,
    buyerid: 0,
    isreject: 0,
    waybill: null,
    sent: 0,
    received: false,
    stime: Math.round(seconds() - ago * DAY),
    etime: left && Math.round(seconds() + left * DAY),
    viewtime: Math.round(seconds() - (index % 7) * 5000),
    ...sample,
  }))

/** The office address of the first sample buyer. */
const OFFICE = 402

/** Creates the orders for the sample shares and bids. */
export function sampleStakes(goods: Goods[]) {
  // Within each title, the payments run from the oldest to the newest. The draw has 10 + 6 = 16 of
  // its 60 yuan. In the auction the first bidder pays 30 and later 28 more, 58 in total, which is
  // above the 52 of the third bidder.
  for (const [phone, title, hoursAgo, amount] of stakes) {
    // The title must match a sample exactly. The exclamation mark only satisfies the type checker,
    // so after a one-sided renaming this destructuring would throw.
    const { id: refid, idstr, ads, optype } = goods.find((row) => row.title === title)!
    const me = db.users.find((user) => user.phone === phone)!
    // A share costs one yuan, so 10 yuan are 10 shares, and nums decides the chances in the draw.
    // A bid is one piece whatever its amount.
    const nums = optype === DRAW ? amount : 1
    const line = { itemid: refid, idstr, name: title, ads, nums, amount }
    const address = { ...sampleAddress(me.id), name: me.nickname, tel: phone }
    paidBefore(me.id, { optype: KIND.MARKET, title, refid, address, items: [line] }, hoursAgo)
  }
}

/** The refund request of a sample buyer. */
const request = {
  reftype: DISPUTED.GOODS,
  title: '商品与描述不符',
  data: '收到的和图片不太一样，想退回去。',
  attchs: [art('camera-with-flash')],
}

/**
 * Connects the sample orders with goods. Each buyer has a new purchase, one that has arrived, and one that was
 * refunded.
 */
export function sampleSales(goods: Goods[], orders: readonly Order[]) {
  // A buyer's first order gets the first goods with that buyerid, and so on. Each buyer needs at
  // least as many goods as orders, otherwise bought[index] is undefined and the destructuring
  // throws. The samples provide three for each of these users.
  for (const buyerid of [FAN, CHESTNUT, STATION]) {
    const bought = goods.filter((row) => row.buyerid === buyerid)
    orders
      .filter(({ userid }) => userid === buyerid)
      .forEach((order, index) => {
        const { id, idstr, title, ads, amount, postfee, userid } = bought[index]!
        const line = { itemid: id, idstr, name: title, ads, nums: 1, amount }
        // The order total includes postage while the line holds the bare price: the first sample
        // gives 88 + 8 = 96 with a shipfee of 8. Through refid, sales.ts finds the goods of an
        // order.
        changeOrder(order, {
          refid: id,
          title,
          amount: amount + postfee,
          shipfee: postfee,
          items: [{ ...order.items[0], ...line }],
          attchs: addressText(sampleAddress(buyerid, OFFICE)),
        })
        if (order.status !== REFUNDING) return
        // The first buyer is waiting for the parcel. The others have requested a refund and are waiting for the seller.
        if (buyerid === FAN) changeOrder(order, { status: PAID })
        else {
          const about = { refid: id, orderid: order.id, userid: buyerid, refuserid: userid }
          const ticket = openDispute({ ...request, ...about }, seconds() - 5 * HOUR)
          // Cancelling a refund looks up the ticket by eventid and refuses if there is none, so
          // the ticket has to be opened first.
          changeOrder(order, { eventid: ticket.id, refund: ticket.title })
        }
      })
  }
}
