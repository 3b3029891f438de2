import { HOUR } from '@/libs/core/dates'
import { daysBack, seconds } from '../../core/clock'
import { art, idOf, records } from '../../core/db'
import { answer, openTicket, rate } from './tickets'

/** Sample tickets of 小满: one waiting, one in progress with a long conversation, and one closed. */

const FAN = idOf('小满')

/** Conversation about a lost parcel, starting with the first question. */
const talk: [asked: string, answered: string][] = [
  ['物流三天没有更新了', '您好，已联系快递公司核实。'],
  ['请问有消息了吗？', '包裹在转运中心等待装车。'],
  ['我周末要出门，能改地址吗？', '可以的，请告诉我们新的收货地址。'],
  ['改到公司前台就好', '已通知快递员改派，请留意短信。'],
  ['短信收到了，谢谢', '不客气，签收前请检查外包装。'],
]
const REPLIES = 45

/** Complaints of other fans about projects of two stations, oldest first. */
const COMPLAINTS: [sid: number, daysAgo: number, userid: number, title: string, data: string][] = [
  [802, 120, idOf('青提'), '明信片和图片不一样', '颜色差得很多，联系站子也没有回复。'],
  [802, 44, idOf('阿海'), '礼包少了一张小卡', '买的是三张装，收到只有两张。'],
  [801, 21, idOf('小林同学'), '手环尺寸写错了', '详情页写均码，收到是儿童尺寸。'],
  [802, 12, idOf('一只栗子'), '活动结束一个月还没有发货', '群里问了几次，都说再等等。'],
  [802, 4, idOf('青提'), '没有公布应援现场的照片', '说好会公布现场照片和票据，到现在还没有。'],
]

function sampleTickets() {
  const now = seconds()
  const over = openTicket(
    {
      userid: FAN,
      title: '充值后Kiv币没有到账',
      data: '昨晚充值了100元，余额没有变化。',
      attchs: [art('coin')],
      categoryid: 5,
    },
    now - 240 * HOUR,
  )
  answer(over, 0, { data: '您好，Kiv币已补发，请重新打开应用查看。' }, now - 238 * HOUR)
  rate(over, 5)

  const long = openTicket(
    {
      userid: FAN,
      title: '手幅的快递一直没有到',
      data: '订单显示已发货，但是物流停在了转运中心。',
      attchs: [art('package'), art('delivery-truck')],
      categoryid: 4,
    },
    now - 100 * HOUR,
  )
  for (let index = 0; index < REPLIES; index++) {
    const [asked, answered] = talk[Math.floor(index / 2) % talk.length]!
    const isAnswer = index % 2 === 1
    const data = isAnswer ? answered : asked
    answer(long, isAnswer ? 0 : FAN, { data }, now - (99 - 2 * index) * HOUR)
  }

  openTicket(
    {
      userid: FAN,
      title: '想修改粉丝站的资料',
      data: '提交认证的时候选错了平台，应该怎么改？',
      attchs: [art('pencil')],
      categoryid: 1,
    },
    now - HOUR,
  )

  for (const [sid, days, userid, title, data] of COMPLAINTS) {
    const complaint = { userid, title, data, attchs: [art('package')], categoryid: 3 }
    openTicket({ ...complaint, sid }, daysBack(days, days))
  }
  return {}
}

records(sampleTickets)
