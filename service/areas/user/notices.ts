import type { SiteNotice } from '@/state/userRecord'
import { area, page } from '../../core/area'
import { hoursBack, seconds } from '../../core/clock'
import { idOf, records } from '../../core/db'

/** A notice from the service to a user. */
interface Notice extends SiteNotice {
  userid: number
}

const sample = (hoursAgo: number, title: string, msg: string, link = ''): Notice => ({
  userid: idOf('小满'),
  title,
  msg,
  link,
  addtime: hoursBack(hoursAgo, hoursAgo),
  isread: hoursAgo > 48 ? 1 : 0,
})

/** Newest first. */
const notices = records(() => ({
  list: [
    sample(3, '订单待付款', '您的「Kiv币充值」还未付款，逾期将自动关闭', '/pages/mine/order'),
    sample(20, '技能卡即将到期', '您有一张十元代金卡将在 3 天后到期', '/pages/index/plaza/myCard'),
    sample(
      120,
      '您的应援意向清单',
      '小V为您整理了林夏 25 岁生日的投放方案',
      '/pages/resource/batchs?s=LX25',
    ),
    sample(264, '提现成功', '¥19.88 已转入您的支付宝账号', '/pages/mine/wallet'),
    sample(400, '欢迎来到 Zelvo', '加入喜欢的星星的社区，和同好一起应援吧'),
  ],
}))

const noticesOf = (userid: number) => notices.list.filter((row) => row.userid === userid)

export const unreadNotices = (userid: number) =>
  noticesOf(userid).filter(({ isread }) => !isread).length

export function sendNotice(userid: number, title: string, msg: string, link = '') {
  notices.list.unshift({ userid, title, msg, link, addtime: seconds(), isread: 0 })
}

area({
  '/user/sitemsg': ({ me, body }) => {
    const rows = page(noticesOf(me.id), body)
    const list = rows.map((row) => ({ ...row }))
    rows.forEach((row) => (row.isread = 1))
    return { list }
  },
})
