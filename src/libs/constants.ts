/** Texts, styles and filters that screens show for the codes of the service. */

interface Named {
  name: string
}
interface State extends Named {
  /** Text colour: grey is pending, green is done, red is refused. */
  color: 'f-gray' | 'f-green' | 'f-red'
}
type Table<Row> = Readonly<Record<number, Row>>

/** Grade of a star in the talent-show statistics. */
export const starshowLevel: Table<string> = {
  0: '-',
  1: 'S+',
  2: 'S',
  3: 'S-',
  4: 'A+',
  5: 'A',
  6: 'A-',
  7: 'B+',
  8: 'B',
  9: 'B-',
  10: 'C+',
  11: 'C',
  12: 'C-',
  13: 'D+',
  14: 'D',
  15: 'D-',
}

/** A finance supervisor's decision. */
export const osChkStatus: Table<State> = {
  0: { name: '待审核', color: 'f-gray' },
  1: { name: '通过', color: 'f-green' },
  2: { name: '拒绝', color: 'f-red' },
}

/** State of a real-name or face verification. */
export const checkStatus: Table<State> = {
  0: { name: '待审核', color: 'f-gray' },
  1: { name: '通过', color: 'f-green' },
  2: { name: '重新认证', color: 'f-red' },
}

/** Kinds of service that the goods station offers. */
export const kmallType: Table<Named & { url: string }> = {
  1: { name: '代发', url: '/pages/skill/detail' },
  2: { name: '寄存', url: '/pages/skill/detail_task' },
  3: { name: '运费', url: '/pages/market/custom' },
}

/** Status of an order, with its badge style. */
export const OrderStatus: Table<Named & { btn: 'btn-main' | 'btn-gray' | 'btn-red' }> = {
  [-1]: { btn: 'btn-gray', name: '交易关闭' },
  0: { btn: 'btn-main', name: '待付款' },
  1: { btn: 'btn-gray', name: '已付款' },
  2: { btn: 'btn-gray', name: '已退款' },
  3: { btn: 'btn-red', name: '退款中' },
  4: { btn: 'btn-gray', name: '审核中' },
}

/** Review state of a funding project. */
export const idolsStatus: Table<Named> = {
  0: { name: '审核中' },
  1: { name: '进行中' },
  2: { name: '拒绝通过' },
}

/** Kind of a funding project. */
export const idolsType: Table<Named> = {
  1: { name: '周边' },
  2: { name: 'PK' },
  3: { name: '竞拍' },
}

/** Tabs of a station's project list. */
export const IdolsOrderStatus: Table<Named & { select: boolean }> = {
  1: { name: '进行中', select: false },
  2: { name: '已结束', select: false },
  3: { name: '待提现', select: false },
}

export interface PayChannel {
  icon: 'Alipay' | 'WeChat' | 'transfer' | 'prjpay'
  name: string
  /** Sent as `paytype`. */
  id: number
  /** Sent as `channel`. */
  channel: string
  explain?: string
}

const alipay = (id: number, channel: string): PayChannel => ({
  icon: 'Alipay',
  name: '支付宝',
  id,
  channel,
  explain: '10亿用户都在用，真安全，更放心',
})
const wechat = (id: number, channel: string): PayChannel => ({
  icon: 'WeChat',
  name: '微信',
  id,
  channel,
  explain: '中国领先的第三方支付',
})
const transfer: PayChannel[] = [{ icon: 'transfer', name: '转账截图', id: 4, channel: 'transfer' }]

/** Payment channels for each kind of build. The phone app uses `app` and `transfer`. */
export type PayTable = Readonly<
  Record<'app' | 'h5' | 'wxh5' | 'wxmini' | 'transfer', readonly PayChannel[]>
>

/** Payment channels for orders. */
export const PayType: PayTable = {
  app: [alipay(6, 'alipaygs'), wechat(7, 'wxgspay')],
  h5: [alipay(6, 'alipaywapgs'), wechat(7, 'wxgswap')],
  wxh5: [wechat(7, 'wxgspub')],
  wxmini: [wechat(7, 'wxgsmini')],
  transfer,
}

/** Payment channels for funding projects. Their ids and codes differ from those in `PayType`. */
export const IdolsPayType: PayTable = {
  app: [alipay(1, 'alipay'), wechat(5, 'wxapppay')],
  h5: [alipay(1, 'alipaywap'), wechat(5, 'wxwappay')],
  wxh5: [wechat(5, 'wxpubpay')],
  wxmini: [wechat(5, 'wxminpay')],
  transfer,
}

/** State of a withdrawal. It stays `SUPERVISED` until all finance supervisors have approved it. */
export const PAYOUT = { UNDER_WAY: 0, PAID_OUT: 1, FAILED: 2, SUPERVISED: 3 } as const

/** State of a project's payout. */
export const transferStatus: Table<State> = {
  [PAYOUT.UNDER_WAY]: { name: '待转账', color: 'f-gray' },
  [PAYOUT.PAID_OUT]: { name: '成功', color: 'f-green' },
  [PAYOUT.FAILED]: { name: '失败', color: 'f-red' },
  [PAYOUT.SUPERVISED]: { name: '监管审核', color: 'f-gray' },
}

/** Kind of an order, with the page of the ordered item. Kinds 4 and 9 to 11 have no page. */
export const orderType: Table<Named & { url: string }> = {
  1: { name: '技能服务', url: '/pages/skill/detail' },
  2: { name: '技能任务', url: '/pages/skill/detail_task' },
  3: { name: '周边定制', url: '/pages/market/custom' },
  5: { name: '经费', url: '/pages/idols/detail' },
  6: { name: '集市', url: '/pages/market/detail' },
  7: { name: '应援', url: '/pages/resource/detail' },
  8: { name: '公益', url: '/pages/benefit/detail' },
  12: { name: '官方商城', url: '/pages/mall/detail' },
  13: { name: '许愿盒', url: '/pages/mall/detail' },
  14: { name: '宠物公益', url: '/pages/mall/detail' },
  15: { name: 'Kiv币', url: '/pages/mall/detail' },
}

/** Tabs of the order list. `optype` is the filter for the service: order kinds, separated by commas. */
export const orderType2: readonly (Named & { optype: string; img: string })[] = [
  { name: '全部', optype: '0', img: 'kivbibg2_idols2.png' },
  { name: '经费', optype: '5', img: 'kivbibg2_idols2.png' },
  { name: '集市', optype: '6', img: 'kivbibg2_6.png' },
  { name: '应援', optype: '7', img: 'kivbibg2_7,8.png' },
  { name: '制作社', optype: '3', img: 'kivbibg2_3.png' },
  { name: 'Kiv货站', optype: '20', img: 'kivbibg2_kmall.png' },
  { name: '公益', optype: '8', img: 'kivbibg2_idols2.png' },
  { name: '技能', optype: '1,2', img: 'kivbibg2_1,2.png' },
  { name: '官方商城', optype: '12', img: 'kivbibg2_idols2.png' },
  { name: '许愿盒', optype: '13', img: 'kivbibg2_idols2.png' },
  { name: '其他', optype: '14', img: 'kivbibg2_idols2.png' },
  { name: 'Kiv币', optype: '15', img: 'kivbibg2_idols2.png' },
]

/** Subject of a conversation. */
export const imType: Table<Named> = {
  1: { name: '需求' },
  2: { name: '服务' },
  3: { name: '二手' },
}

/** Platform on which a fan station runs. */
export const stationType: Table<Named> = {
  0: { name: '微博' },
  1: { name: '贴吧' },
  2: { name: '抖音' },
  3: { name: 'QQ部落' },
}

/** Colours of ranked rows and chart slices, in order. */
export const rankColor: readonly string[] = `
  #ffcdb0 #ffe7af #fffdb4 #eaf09c #a4dac3 #f58139 #ffcd60 #f7ec3d #c4d844 #56c391 #c3e7f9
  #bfceed #d1badc #ffc4c9 #73bce1 #6da1d4 #718ec9 #9b6eb1 #bf73b0 #f58387
`
  .trim()
  .split(/\s+/)

/** Whether a check-in project counts all days or only consecutive ones. */
export const IdolsBmtype: Table<Named> = { 1: { name: '累计' }, 2: { name: '连续' } }

/** Names of the emoticons. A text contains `[#name;]`. The picture's number is the position in this list. */
export const emotionList: readonly string[] = `
  微笑 撇嘴 色 发呆 得意 流泪 害羞 闭嘴 睡 大哭 尴尬 发怒 调皮 呲牙 惊讶 难过 酷 冷汗 抓狂
  吐 偷笑 可爱 白眼 傲慢 饥饿 困 惊恐 流汗 憨笑 大兵 奋斗 咒骂 疑问 嘘 晕 折磨 衰 骷髅
  敲打 再见 擦汗 抠鼻 鼓掌 糗大了 坏笑 左哼哼 右哼哼 哈欠 鄙视 委屈 快哭了 阴险 亲亲 吓
  可怜 菜刀 西瓜 啤酒 篮球 乒乓 咖啡 饭 猪头 玫瑰 凋谢 示爱 爱心 心碎 蛋糕 闪电 炸弹 刀
  足球 瓢虫 便便 月亮 太阳 礼物 拥抱 强 弱 握手 胜利 抱拳 勾引 拳头 差劲 爱你 NO OK 爱情
  飞吻 跳跳 发抖 怄火 转圈 磕头 回头 跳绳 挥手 激动 街舞 献吻 左太极 右太极
`
  .trim()
  .split(/\s+/)

/** Largest page of rows that the service sends. */
export const MOST_ROWS = 100
