import { orderType } from '@/libs/constants'
import { minuteText, parseAttachments, priceText, spanText, timesMoney } from '@/libs/core'
import {
  BALANCE_DUE,
  KIND,
  ORDER_PAGES,
  orderTotal,
  PAID,
  WON,
  type OrderLine,
  type OrderRecord,
} from './orderRecord'

/** What the card of an order shows. All kinds share one card; here stands what each does differently. */

export interface Fact {
  label: string
  value: string | number
  /** Still to be paid. */
  due?: boolean
}

export interface CardLine {
  picture: string
  name: string
  facts: Fact[]
  /** The page of what was ordered. */
  goods?: Goods
}

interface Goods {
  path: string
  query: Record<string, unknown>
}

interface Stamp {
  picture: string
  state: string
}

export interface Card {
  /** When it was made, and paid. */
  times: Fact[]
  lines: CardLine[]
  /** What is stamped on it. */
  stamp?: Stamp
  count: string
  amount: string
  /** The order's own page, and what stands beside the link to it. */
  page?: string
  title: string
}

/** What a kind of order has of its own. */
interface Kind {
  /** How things are counted. */
  unit?: string
  /** The title of the order stands beside the link to it. */
  titled?: boolean
  /** With what the page of the goods is opened. Without it they have none. */
  goods?: (line: OrderLine, order: OrderRecord) => Record<string, unknown>
  facts?: (line: OrderLine, order: OrderRecord) => Fact[]
  /** Stands in for the pictures of all lines. */
  picture?: string
  lines?: (order: OrderRecord) => CardLine[]
  stamp?: (order: OrderRecord) => Stamp | undefined
}

const money = (amount: number) => priceText(amount || 0)

const bought = ({ nums, amount }: OrderLine): Fact[] => [
  { label: '购买数量：', value: nums },
  { label: '购买总价：', value: money(amount) },
]

/** A deposit that is paid leaves a balance to pay for each piece. */
function deposit(
  { nums, amount, bprice }: OrderLine,
  { isprepaid = BALANCE_DUE }: OrderRecord,
): Fact[] {
  const due = isprepaid === BALANCE_DUE
  return [
    { label: '购买数量：', value: nums },
    { label: '已付定金：', value: money(amount) },
    { label: due ? '需补差价：' : '已补差价：', value: money(timesMoney(bprice!, nums)), due },
  ]
}

const described = ({ desc }: OrderLine) =>
  parseAttachments<{ remark: string; reserve: string }>(desc)

const placed = (line: OrderLine): Fact[] => [
  { label: '投放时间：', value: spanText(line.reserve ?? described(line).reserve) },
  { label: '投放数量：', value: line.nums },
  { label: '投放总价：', value: money(line.amount) },
]

const DRAW = 1
const AUCTION = 2

/** How a share draw or an auction ended for the buyer. */
function marketStamp({ isoptype, isaward = 0 }: OrderRecord): Stamp | undefined {
  if (isoptype === DRAW && isaward > 0) {
    const picture = `/static/image/market/isWin${isaward}.png`
    return { picture, state: isaward === WON ? '已中奖' : '未中奖' }
  }
  if (isoptype === AUCTION && isaward === WON) {
    return { picture: '/static/image/market/paysuc.png', state: '竞拍成功' }
  }
  return undefined
}

/** By the review of the wish. */
const WISH_STATES = ['待审核', '已通过', '未通过']

const skill: Kind = { goods: ({ idstr }) => ({ idstr }) }

const kinds: Readonly<Record<number, Kind>> = {
  [KIND.SERVICE]: skill,
  [KIND.TASK]: skill,
  [KIND.CUSTOM]: {
    goods: ({ spuid }) => ({ spuid }),
    facts: (line) => [
      ...bought(line),
      { label: '留言备注：', value: line.remark || described(line).remark || '' },
    ],
  },
  [KIND.FUNDING]: {
    goods: (_, { refid }) => ({ id: refid }),
    facts: (line, order) =>
      line.bprice && order.status === PAID ? deposit(line, order) : bought(line),
    titled: true,
  },
  [KIND.MARKET]: {
    goods: ({ idstr }) => ({ idstr }),
    // The line has the words of the purchase, and the order those that count now.
    facts: (line, { remark = described(line).remark }) => [
      ...bought(line),
      { label: '备注：', value: remark ?? '' },
    ],
    stamp: marketStamp,
  },
  [KIND.RESOURCE]: {
    goods: ({ itemid }) => ({ id: itemid }),
    facts: placed,
    unit: '个资源',
  },
  [KIND.CHARITY]: {
    goods: ({ itemid }) => ({ id: itemid }),
    unit: '个资源',
  },
  [KIND.MALL]: {
    goods: ({ yyaid }) => ({ id: yyaid }),
    titled: true,
  },
  [KIND.WISH]: {
    lines: ({ remark }) => [
      { picture: '/static/image/activity/vov.png', name: remark ?? '', facts: [] },
    ],
    stamp: ({ ischeck = -1 }) => {
      const state = WISH_STATES[ischeck]
      if (state) return { picture: `/static/image/activity/vov_ischeck${ischeck}.png`, state }
    },
  },
  [KIND.COINS]: {
    picture: '/static/image/icon/kivbi.png',
    unit: '个资源',
  },
}

/** The page of what a line is about, when the order tells with what to open it. */
function goodsOf(line: OrderLine, order: OrderRecord): Goods | undefined {
  const query = kinds[order.optype]?.goods?.(line, order)
  if (!query || !Object.values(query).every(Boolean)) return undefined
  return { path: orderType[order.optype]!.url, query }
}

const timesOf = ({ addtime, paytime }: OrderRecord): Fact[] => [
  { label: '创建时间', value: minuteText(addtime) },
  ...(paytime ? [{ label: '付款时间', value: minuteText(paytime) }] : []),
]

export function orderCard(order: OrderRecord): Card {
  const kind = kinds[order.optype]
  const items = (order.items ?? []).filter(Boolean)
  const { unit = '件物品', titled, facts = bought, picture, stamp } = kind ?? {}
  const line = (item: OrderLine): CardLine => ({
    picture: picture ?? item.ads,
    name: item.name,
    facts: facts(item, order),
    goods: goodsOf(item, order),
  })
  return {
    times: timesOf(order),
    lines: kind?.lines?.(order) ?? items.map(line),
    stamp: stamp?.(order),
    count: `共${items.length}${unit}`,
    amount: money(orderTotal(order)),
    page: ORDER_PAGES[order.optype],
    title: titled ? order.title : '',
  }
}
