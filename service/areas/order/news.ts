import { currentUserId } from '../../core/area'
import { sendNotice } from '../user/notices'

/**
 * Notices about orders and about other events that need an action. The buyer waits; the assignees ship, work or decide,
 * and areas name them with `assignees` of `onOrders`. The user who has caused an event gets no notice.
 *
 * Placeholders: {order} is the recipient's name for the order, {task} the work of the assignees, and {more} a detail of
 * the event. The link opens the page of the order, and for assignees the page where they act, unless a row has its own
 * link.
 */
type Words = [title: string, msg: string, link?: string]

export interface News {
  buyer?: Words
  assignees?: Words
}

const TICKET = '/pages/helpcenter/state_detail?id={ticket}'
const CLAIM = '/pages/idols/securely_index?id={id}&issegs={issegs}&e={eventid}'

export const NOTICES = {
  /* Payments. */
  paid: { buyer: ['付款成功', '{order}已付款'] },
  /** Staff have found no payment that matches the screenshot of a transfer. */
  notFound: {
    buyer: ['未查到您的转账', '{order}还未付款，请核对后重新付款。如已转账，请打开订单联系客服'],
  },
  balanceDue: { buyer: ['请补定金差价', '{order}还需支付{more}'] },
  freightDue: { buyer: ['请支付运费', '{order}的运费为{more}，付款后发货'] },
  /** An order that a station wanted to pay from its funds is no longer available. */
  lapsed: {
    buyer: ['订单已关闭', '{order}已关闭，经费没有支出'],
    assignees: ['订单已关闭', '{order}已关闭，无需再{task}'],
  },

  /* Sales and shipping. */
  booked: { assignees: ['有人购买了您的服务', '{order}×{more}'] },
  sold: { assignees: ['宝贝已售出', '{order}已售出，请尽快{task}'] },
  won: { buyer: ['恭喜您获得宝贝', '您{more}，获得{order}，请等待卖家发货'] },
  lost: { buyer: ['竞拍结束', '您未拍得{order}，请打开订单，点击“立即退款”取回{more}'] },
  /** A draw has picked another user. */
  notDrawn: { buyer: ['随缘送已开奖', '您未中奖，{order}已由其他买家获得'] },
  /** A draw has ended below its minimum amount. */
  undecided: {
    assignees: ['请决定是否发货', '{order}未达到最低金额。请在{more}天内决定，超时将全部退款'],
  },
  /** A draw or auction has ended without participants. */
  unsold: { assignees: ['宝贝未售出', '{order}已到期，无人参与。可重新编辑后再次发布'] },
  blocked: { assignees: ['宝贝已被屏蔽', '{order}未通过审核：{more}。请修改后重新提交'] },
  shipped: { buyer: ['订单已发货', '您购买的{order}已由{more}揽收'] },
  /** The assignees may have copied the old address or downloaded it in a list. */
  moved: { assignees: ['收货地址已修改', '{order}的收货地址已修改，请按新地址{task}'] },
  /** The buyer has received the goods. */
  earned: {
    assignees: ['货款已到账', '{order}的交易已完成，{more}已转入您的钱包', '/pages/mine/wallet'],
  },
  exchanged: { assignees: ['有福利品待发货', '{order}的收货地址已填写，请尽快{task}'] },
  warehouseDone: { buyer: ['Kiv货站已处理完成', '您的{order}服务已完成，请查看订单'] },

  /* Work. */
  raised: { assignees: ['任务已加价', '{order}追加了{more}，请继续{task}'] },
  /** A task has ended before anybody was hired. Its deposit can be refunded. */
  expired: { buyer: ['任务已过期', '{order}未选定执行人。请重新编辑，或申请退回定金{more}'] },
  splashWon: {
    assignees: ['已获得开屏', '{order}获得{more}的开屏，请在当天开始前上传开屏图'],
  },

  /* Refunds. */
  refundAsked: { assignees: ['买家申请退款', '{order}，理由：{more}'] },
  disputed: {
    assignees: ['买家申请退款', '请在48小时内处理，超时将自动退款。理由：{more}', TICKET],
  },
  rejected: {
    buyer: ['卖家拒绝退款', '如不同意，请在{days}天内申请客服裁决。理由：{more}', TICKET],
  },
  rulingAsked: {
    assignees: ['买家申请客服裁决', '{order}的买家不同意您的拒绝理由，可在工单中补充凭证', TICKET],
  },
  /** A refund request has ended without a refund, for any reason. */
  goesOn: {
    buyer: ['退款申请已结束', '{order}{more}，交易继续'],
    assignees: ['退款申请已结束', '{order}{more}，请继续{task}'],
  },
  refunded: {
    buyer: ['订单已退款', '{order}{more}'],
    assignees: ['订单已退款', '{order}{more}，请停止{task}'],
  },
  claimGoesOn: { buyer: ['赔付申请有新进展', '{more}', CLAIM] },
  claimEnded: { buyer: ['赔付申请已结束', '{order}的赔付申请已处理完毕', CLAIM] },
} satisfies Record<string, News>

export type Event = keyof typeof NOTICES

/** Notifies the buyer or the assignees of an event, except the user who has caused it. */
export function notifyUsers(
  [title, msg, link = '{page}']: Words,
  userids: readonly number[],
  facts: Readonly<Record<string, string | number>>,
) {
  const fill = (text: string) => text.replace(/\{(\w+)\}/g, (_, name: string) => `${facts[name]}`)
  for (const userid of userids) {
    if (userid !== currentUserId()) sendNotice(userid, title, fill(msg), fill(link))
  }
}
