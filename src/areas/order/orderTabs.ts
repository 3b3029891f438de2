import { orderType2 } from '@/libs/constants'
import { USAGE } from '@/state/squareRecord'
import { KIND } from './orderRecord'

/** Which orders a list shows; each part is a choice of the person. */
export interface OrderSearch {
  /** Words of the number or the title. */
  query: string
  /** By the table `OrderStatus`; -1 for all. */
  status: number
  /** Position in `orderTabs`. */
  tab: number
}

export const allOrders = (tab = 0): OrderSearch => ({ query: '', status: -1, tab })

/** States by which orders are looked for, in the order in which they are offered. */
export const statusChoices = [
  { name: '已付款', id: 1 },
  { name: '未付款', id: 0 },
  { name: '已退款', id: 2 },
  { name: '退款中', id: 3 },
]

/** Said when there are no orders, with the way to the first one. */
interface Invitation {
  text: string
  button: string
  path: string
}

const invite = (what: string, button: string, path: string): Invitation => ({
  text: `暂无订单，快去${what}吧~`,
  button,
  path,
})

const resources = invite('购买资源', '购买资源', '/pages/resource/index')
const mall = invite('官方商城购买', '购买商品', '/pages/mall/list')

/** Services and tasks share a tab. */
const SKILL_KINDS = `${KIND.SERVICE},${KIND.TASK}`

/** By the kinds that a tab lists. */
const invitations: Record<string, Invitation> = {
  [SKILL_KINDS]: invite('购买技能服务', '技能服务', '/pages/skill/index'),
  [KIND.CUSTOM]: invite('制作社订购', '制作社订购', '/pages/market/customize'),
  [KIND.FUNDING]: invite('经费市场购买', '经费活动', '/pages/idols/index'),
  [KIND.MARKET]: mall,
  [KIND.CHARITY]: invite('进行公益捐赠', '公益捐赠', '/pages/benefit/index'),
  [KIND.MALL]: mall,
  [KIND.WISH]: invite('购买许愿盒', '许愿盒', '/pages/activity/vow'),
}

/** Where the discount cards for a tab's kinds can be used. */
const cardUsage: Record<string, number> = {
  [KIND.FUNDING]: USAGE.WITHDRAWALS,
  [KIND.RESOURCE]: USAGE.RESOURCE,
  [KIND.CUSTOM]: USAGE.CUSTOM,
  [SKILL_KINDS]: USAGE.SKILL,
  [KIND.STATION]: USAGE.STATION,
}

export const orderTabs = orderType2.map((tab) => ({
  ...tab,
  ustype: cardUsage[tab.optype] ?? 0,
  invitation: invitations[tab.optype] ?? resources,
}))

/** The tabs that show more than a list of orders. */
export const STATION_GOODS = 5
export const SKILLS = 7
