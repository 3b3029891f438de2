import { orderType2 } from '@/libs/constants'
import { USAGE } from '@/state/squareRecord'
import { KIND } from './orderRecord'

/** The user's search in the order list. */
export interface OrderSearch {
  /** Part of the order number or the title. */
  query: string
  /** A key of `OrderStatus`; -1 for all. */
  status: number
  /** Index in `orderTabs`. */
  tab: number
}

export const allOrders = (tab = 0): OrderSearch => ({ query: '', status: -1, tab })

/** The statuses that the filter offers, in display order. */
export const statusChoices = [
  { name: '已付款', id: 1 },
  { name: '未付款', id: 0 },
  { name: '已退款', id: 2 },
  { name: '退款中', id: 3 },
]

/** Shown in an empty order list, with a link to a page where the user can order. */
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

/** Invitations, by the order kinds of a tab. */
const invitations: Record<string, Invitation> = {
  [SKILL_KINDS]: invite('购买技能服务', '技能服务', '/pages/skill/index'),
  [KIND.CUSTOM]: invite('制作社订购', '制作社订购', '/pages/market/customize'),
  [KIND.FUNDING]: invite('经费市场购买', '经费活动', '/pages/idols/index'),
  [KIND.MARKET]: mall,
  [KIND.CHARITY]: invite('进行公益捐赠', '公益捐赠', '/pages/benefit/index'),
  [KIND.MALL]: mall,
  [KIND.WISH]: invite('购买许愿盒', '许愿盒', '/pages/activity/vow'),
}

/** Usage areas of discount cards, by the order kinds of a tab. */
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

/** Indexes of the tabs that show more than a list of orders. */
export const STATION_GOODS = 5
export const SKILLS = 7
