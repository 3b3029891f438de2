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

/** The content of an order card. All kinds of orders share one card, and `kinds` defines their differences. */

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
  /** The page of the ordered item. */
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
  /** Creation and payment time. */
  times: Fact[]
  lines: CardLine[]
  /** Picture that shows a result, such as a won auction. */
  stamp?: Stamp
  count: string
  amount: string
  /** The order's own page, and the text next to the link to it. */
  page?: string
  title: string
}

/** The differences of one kind of order. */
interface Kind {
  /** Unit for the number of items. */
  unit?: string
  /** Shows the order's title next to the link to its page. */
  titled?: boolean
  /** Returns the query of the item's page. Kinds without it have no such page. */
  goods?: (line: OrderLine, order: OrderRecord) => Record<string, unknown>
  facts?: (line: OrderLine, order: OrderRecord) => Fact[]
  /** Replaces the pictures of all lines. */
  picture?: string
  lines?: (order: OrderRecord) => CardLine[]
  stamp?: (order: OrderRecord) => Stamp | undefined
}

const money = (amount: number) => priceText(amount || 0)

const bought = ({ nums, amount }: OrderLine): Fact[] => [
  { label: '购买数量：', value: nums },
  { label: '购买总价：', value: money(amount) },
]

/** After a deposit, the buyer pays a balance for each piece. */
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

/** Returns the buyer's note on a line, as it was ordered. */
export const lineNote = (line: OrderLine): string => line.remark || described(line).remark || ''

const placed = (line: OrderLine): Fact[] => [
  { label: '投放时间：', value: spanText(line.reserve ?? described(line).reserve) },
  { label: '投放数量：', value: line.nums },
  { label: '投放总价：', value: money(line.amount) },
]

const DRAW = 1
const AUCTION = 2

/** Shows the buyer the result of a draw or an auction. */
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

/** Review states of a wish, in the order of `ischeck`. */
const WISH_STATES = ['待审核', '已通过', '未通过']

const skill: Kind = { goods: ({ idstr }) => ({ idstr }) }

const kinds: Readonly<Record<number, Kind>> = {
  [KIND.SERVICE]: skill,
  [KIND.TASK]: skill,
  [KIND.CUSTOM]: {
    goods: ({ spuid }) => ({ spuid }),
    facts: (line) => [...bought(line), { label: '留言备注：', value: lineNote(line) }],
  },
  [KIND.FUNDING]: {
    goods: (_, { refid }) => ({ id: refid }),
    facts: (line, order) =>
      line.bprice && order.status === PAID ? deposit(line, order) : bought(line),
    titled: true,
  },
  [KIND.MARKET]: {
    goods: ({ idstr }) => ({ idstr }),
    // The buyer may have changed the note since. The order then contains the new one.
    facts: (line, { remark }) => [
      ...bought(line),
      { label: '备注：', value: remark || lineNote(line) },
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

/** Returns the page of an ordered item, if the order contains all parameters of that page. */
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
