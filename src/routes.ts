/** Window options of a page. */
export interface Route {
  title?: string
  /** The page has its own title bar. */
  bar?: false
  /**
   * Button on the right of the title bar. `share` is an icon, `help` opens the help center, anything else is the
   * button's text. A tap triggers `onTitleButton` of the page, except for `help`.
   */
  button?: string
  /** The page itself doesn't scroll, only the lists inside it. */
  scroll?: false
  /** The page doesn't bounce at its ends. */
  bounce?: false
  /** The user can pull down the page to reload it. */
  refresh?: true
  /**
   * Parts of the page from top to bottom, for its placeholder. Default: a list of `cards`. An empty array means no
   * placeholder.
   */
  shape?: Shape
  /** Picture that fills the page until its code has loaded. */
  cover?: string
  /** Users who may see the page. Default: everybody. The page opens once the user has loaded. */
  needs?: Needs
}

/** Shape of a placeholder: one part, or several below each other. The last one is repeated. */
export type Shape = Part | readonly Part[]

export type Part =
  // Below the title: a search field, tabs or a filter, a line of text such as a countdown, the steps of a process.
  | 'search'
  | 'tabs'
  | 'bar'
  | 'steps'
  // Pictures: as wide as the screen and high or low, with the next card overlapping; or between cards.
  | 'cover'
  | 'head'
  | 'banner'
  // Cards: with a small picture, with a wide picture or a chart, with lines of text, with form fields.
  | 'cards'
  | 'wide'
  | 'text'
  | 'form'
  // Low rows, each with a round picture: in one card, or each in its own.
  | 'people'
  | 'rows'
  // Tiles in two or three columns: cards, pictures, round pictures, pictures of different heights.
  | 'pairs'
  | 'columns'
  | 'faces'
  | 'waterfall'
  | 'chat'
  // Picture that fills a dark page.
  | 'viewer'

/** Any signed-in user, a user with a fan station, or a user whose role in the station has this right. */
export type Needs = 'user' | 'station' | Right
type Right = `${'F' | 'M' | 'O' | 'P' | 'S'}${number}`

/** First page after launch. */
export const ENTRY = 'pages/start'

/** Title of pages without their own. */
export const DEFAULT_TITLE = 'Zelvo,粉丝社区与交易平台...'

export interface Tab {
  text: string
  path: string
  icon: string
  selectedIcon: string
}

const tab = (text: string, path: string, picture: string): Tab => ({
  text,
  path,
  icon: `/static/image/tabBar/${picture}_0.png`,
  selectedIcon: `/static/image/tabBar/${picture}_1.png`,
})

export const tabs: readonly Tab[] = [
  tab('首页', 'pages/index/index', '0'),
  tab('应援', 'pages/resource/index', '2'),
  tab('经费', 'pages/idols/index', '3'),
  tab('集市', 'pages/mall/index', '6'),
  tab('我的', 'pages/mine/index', 'mine'),
]

/** Placeholder shapes shared by several pages: an order, an offer, the form for a new project, other forms. */
const ORDER = ['cards', 'form'] as const
const OFFER = ['cover', 'text'] as const
const LAUNCH = ['steps', 'wide', 'form'] as const
const HEADED_FORM = ['bar', 'bar', 'form'] as const

export const routes: Readonly<Record<string, Route>> = {
  'pages/start': { bar: false, cover: '/static/image/start.jpg' },
  'pages/request-failed': { bar: false },
  'pages/index/index': { title: '首页', bar: false },
  'pages/index/list': { title: '全局搜索', shape: ['search', 'bar', 'pairs'] },
  'pages/index/event': { title: '事件记录', shape: 'wide' },
  'pages/index/kmall': { title: 'Kiv货站', shape: ['cover', 'form'] },
  'pages/index/kmall_logistics': { title: '物流明细', needs: 'user', shape: ['search', 'cards'] },
  'pages/index/article': { title: '小Kiv说', scroll: false, shape: ['bar', 'wide'] },
  'pages/index/detail': { title: '详情', shape: ['text', 'people'] },
  'pages/index/order': { title: '订单号查询', shape: 'text' },
  'pages/index/plaza/index': {
    title: 'Kiv币广场',
    button: 'share',
    shape: ['steps', 'bar', 'cover', 'wide'],
  },
  'pages/index/study/index': {
    title: '党建学习',
    bar: false,
    needs: 'user',
    shape: ['head', 'text'],
  },
  'pages/index/study/list': { title: '学习小组排名', shape: 'people' },
  'pages/index/plaza/list': { title: '广场活动', shape: 'wide' },
  'pages/index/plaza/apply': { title: '发布福利品', needs: 'F004', shape: ['wide', 'form'] },
  'pages/index/plaza/list_card': { title: '福利社', shape: ['search', 'tabs', 'columns'] },
  'pages/index/plaza/myCard': { title: '我的卡片', needs: 'user' },
  'pages/index/plaza/setCard': { title: '选择卡片', needs: 'user' },
  'pages/index/plaza/detail_auction': { title: '拍卖详情', shape: ['bar', 'cover', 'text'] },
  'pages/index/plaza/detail_convert': { title: '兑换详情', shape: OFFER },
  'pages/index/plaza/detail_draw': { title: '抽奖详情', shape: ['banner', 'text'] },
  'pages/resource/index': { bar: false, shape: 'pairs' },
  'pages/resource/order': {
    title: '我的订单',
    button: 'help',
    needs: 'user',
    shape: ORDER,
  },
  'pages/resource/batchs': { title: '意向清单', shape: 'pairs' },
  'pages/benefit/index': { title: 'Zelvo公益屋', button: 'share', shape: ['banner', 'people'] },
  'pages/benefit/detail': { title: '公益屋详细', shape: OFFER },
  'pages/benefit/rank': { title: '公益捐赠排行榜', shape: 'people' },
  'pages/benefit/juser': { title: '公益屋贡献排行榜', shape: 'people' },
  'pages/benefit/user': { title: '公益屋', button: 'share', shape: ['banner', 'search', 'cards'] },
  'pages/benefit/order': {
    title: '订单详情',
    button: 'help',
    needs: 'user',
    shape: ORDER,
  },
  'pages/benefit/detail_star': { title: '捐赠证书', button: 'share', shape: 'text' },
  'pages/benefit/list_star': { title: '公益之星', button: 'share', shape: 'people' },
  'pages/benefit/star': { title: '应援公益屋', button: 'share', shape: ['banner', 'people'] },
  'pages/benefit/upload': { title: '上传公益凭证', needs: 'user', shape: 'form' },
  'pages/benefit/list': { title: '应援公益屋', shape: ['search', 'tabs', 'cards'] },
  'pages/benefit/organization': { title: '公益屋组织介绍', shape: ['cards', 'text'] },
  'pages/benefit/transfer': { title: '公益屋转账截图', needs: 'user', shape: ORDER },
  'pages/resource/cart': { title: '应援购物车', shape: ['tabs', 'cards'] },
  'pages/resource/detail': { title: '资源详细', shape: OFFER },
  'pages/resource/classic': { title: '应援案例汇总', shape: ['search', 'waterfall'] },
  'pages/resource/list': {
    title: '应援资源部',
    button: 'share',
    scroll: false,
    shape: ['search', 'tabs', 'cards'],
  },
  'pages/resource/reserve': { bar: false, shape: ['bar', 'wide'] },
  'pages/resource/transfer': { title: '应援资源转账截图', needs: 'user', shape: ORDER },
  'pages/site-certify': { title: '应援站合作', needs: 'O003', shape: 'form' },
  'pages/identity-certify': { title: '实名认证', needs: 'O001', shape: ['wide', 'form'] },
  'pages/identity-user': { title: '实名认证', needs: 'user', shape: ['wide', 'form'] },
  'pages/identity-payment': { title: '提现绑定', needs: 'F007', shape: ['text', 'form'] },
  'pages/zhima-credit': { title: '芝麻信用认证', shape: 'wide' },
  'pages/mine/index': { title: '我的', shape: ['steps', 'cards', 'form'] },
  'pages/mine/attention': { title: '订阅关注', needs: 'user', shape: ['tabs', 'rows'] },
  'pages/mine/loger': { title: '版本日志', shape: 'form' },
  'pages/mine/station/index': { title: '应援站管理', needs: 'station', shape: ['head', 'form'] },
  'pages/mine/station/pay': { title: '选择项目', needs: 'station' },
  'pages/mine/station/safety': { title: '安全提现', bar: false, needs: 'station', shape: 'people' },
  'pages/mine/idolsTask': { title: '我的任务', needs: 'user' },
  'pages/mine/station/COUNCIL/explain': { title: '粉丝站理事申请', shape: 'wide' },
  'pages/mine/station/COUNCIL/index': {
    title: '理事管理后台',
    needs: 'station',
    shape: ['wide', 'form'],
  },
  'pages/mine/station/COUNCIL/complain': { title: '投诉处理', needs: 'station', shape: 'text' },
  'pages/mine/station/COUNCIL/operation': {
    title: '财务明细查询',
    needs: 'station',
    shape: ['search', 'rows'],
  },
  'pages/mine/station/task/list': { title: '任务验证', needs: 'user' },
  'pages/mine/station/task/detailVerify': {
    title: '任务详情',
    needs: 'user',
    shape: ['text', 'wide'],
  },
  'pages/mine/station/square/list': {
    title: '福利管理',
    needs: 'station',
    shape: ['text', 'cards'],
  },
  'pages/mine/station/square/detail': {
    title: '福利管理',
    needs: 'station',
    shape: ['text', 'cards'],
  },
  'pages/mine/station/square/express': { title: '待发福利', needs: 'F004' },
  'pages/mine/wallet': { title: '我的钱包', needs: 'user', shape: ['banner', 'tabs', 'form'] },
  'pages/mine/kmall': {
    title: 'Kiv货站订单',
    button: 'help',
    needs: 'user',
    shape: ['head', 'cards'],
  },
  'pages/mine/coin': { title: 'Kiv币明细', needs: 'user', shape: ['banner', 'form'] },
  'pages/mine/userinfo': { title: '用户信息', needs: 'user', shape: 'form' },
  'pages/mine/setPhone': { title: '绑定手机', needs: 'user', shape: HEADED_FORM },
  'pages/mine/setPassword': { title: '修改密码', needs: 'user', shape: HEADED_FORM },
  'pages/mine/setSecurityQuestion': { title: '设置密保', needs: 'user', shape: HEADED_FORM },
  'pages/mine/setEmail': { title: '设置登录邮箱', needs: 'user', shape: HEADED_FORM },
  'pages/mine/order': {
    title: '我的订单',
    button: 'help',
    refresh: true,
    needs: 'user',
    shape: ['head', 'search', 'cards'],
  },
  'pages/mine/order/kivbi': {
    title: '订单详情',
    button: 'help',
    needs: 'user',
    shape: ORDER,
  },
  'pages/mine/market': { title: '二手市场', button: 'help', needs: 'user' },
  'pages/mine/skill': { title: '我的技能', needs: 'user', shape: ['tabs', 'cards'] },
  'pages/mine/address': { title: '收货地址管理', needs: 'user', shape: 'text' },
  'pages/mine/selectAddress': { title: '选择收货地址', needs: 'user', shape: 'text' },
  'pages/mine/setAddress': { title: '新增收货地址', needs: 'user', shape: 'form' },
  'pages/mine/station/idols': {
    title: '经费订单',
    needs: 'station',
    shape: ['head', 'search', 'cards'],
  },
  'pages/mine/logistics': { title: '物流查询', needs: 'user', shape: ['text', 'cards'] },
  'pages/mine/refund': { title: '申请退款', needs: 'user', shape: 'form' },
  'pages/mine/setAlipay': { title: '支付宝', needs: 'user', shape: HEADED_FORM },
  'pages/mine/safety': { title: '账号与安全', needs: 'user', shape: 'form' },
  'pages/skill/index': { bar: false, scroll: false, shape: ['text', 'pairs'] },
  'pages/skill/list': { title: '技能市场', scroll: false, shape: ['search', 'tabs', 'pairs'] },
  'pages/skill/index_task': {
    title: '任务急需',
    bar: false,
    scroll: false,
    shape: ['tabs', 'pairs'],
  },
  'pages/skill/order': {
    title: '我的技能',
    button: 'help',
    bounce: false,
    needs: 'user',
    shape: ['head', 'cards'],
  },
  'pages/skill/order_detail': {
    title: '订单详情',
    button: 'help',
    needs: 'user',
    shape: ORDER,
  },
  'pages/skill/detail_task': { title: '技能需求详情', shape: OFFER },
  'pages/skill/detail': { title: '技能服务详情', shape: OFFER },
  'pages/skill/detailv2': { title: '技能服务详情', shape: 'text' },
  'pages/skill/apply': { title: '发布服务', shape: ['wide', 'form'] },
  'pages/skill/apply_task': { title: '发布需求', shape: ['wide', 'form'] },
  'pages/skill/candidate': { title: '选择候选人', needs: 'user', shape: 'text' },
  'pages/idols/index': { title: '经费活动', bar: false, scroll: false, shape: 'wide' },
  'pages/idols/list': { title: '经费活动', scroll: false, shape: ['search', 'wide'] },
  'pages/idols/securely_index': { title: '申请赔付', needs: 'user', shape: 'text' },
  'pages/idols/securely_explain': { title: '安心应援', shape: ['banner', 'text'] },
  'pages/idols/list_battle': { title: 'battle广场', shape: ['head', 'wide'] },
  'pages/idols/discuss': {
    title: '聊天室',
    button: '管理员',
    scroll: false,
    needs: 'user',
    shape: ['tabs', 'chat'],
  },
  'pages/idols/order': {
    title: '订单详情',
    button: 'help',
    needs: 'user',
    shape: ORDER,
  },
  'pages/idols/coopen_up': { title: '开屏图上传', shape: [] },
  'pages/idols/coopen_paycertify': { title: '链接凭证', shape: ['wide', 'form'] },
  'pages/idols/pkgroup': { title: '组队管理', needs: 'station' },
  'pages/idols/bill/index': { title: '应援账单', needs: 'user', shape: ['text', 'form'] },
  'pages/idols/bill/list': { title: '应援记账', shape: ['search', 'rows'] },
  'pages/idols/bill/explain': { title: '应援记账介绍', shape: [] },
  'pages/idols/bill/detail': { title: '账单详情', bar: false, shape: ['text', 'people'] },
  'pages/idols/bill/editBill': {
    title: '新增账单',
    button: '批量导入',
    needs: 'user',
    shape: 'form',
  },
  'pages/idols/bill/editBill_more': { title: '批量导入', needs: 'user', shape: 'text' },
  'pages/idols/bill/prjusers': { title: '监督人', needs: 'user', shape: 'people' },
  'pages/idols/bill/projects': { title: '项目', needs: 'user', shape: 'form' },
  'pages/idols/station/order': { title: '粉丝站', shape: ['head', 'cards', 'wide', 'cards'] },
  'pages/idols/station/score': { title: '真爱值详情', bar: false, shape: ['wide', 'form'] },
  'pages/idols/station/changeUser': { title: '粉丝站换届操作', needs: 'user', shape: 'text' },
  'pages/idols/station/power_index': {
    title: '管理权限及操作记录',
    needs: 'station',
    shape: ['people', 'form'],
  },
  'pages/idols/station/power_edit': { title: '新增管理员', needs: 'station', shape: 'form' },
  'pages/idols/station/safety': { title: '安全提现', needs: 'station', shape: 'people' },
  'pages/idols/station/audit_financeStaff': {
    title: '财务监督人邀请',
    needs: 'user',
    shape: ['head', 'cards', 'form'],
  },
  'pages/idols/station/audit_finance': { title: '提现审核', needs: 'user' },
  'pages/idols/apply': { title: '筹集模式', needs: 'F004', shape: LAUNCH },
  'pages/idols/apply_open': { title: '开屏申请', needs: 'F004', shape: LAUNCH },
  'pages/idols/apply_sign': { title: '签到模式', needs: 'F004', shape: LAUNCH },
  'pages/idols/coopen': { title: '开屏申请', shape: ['tabs', 'bar', 'wide'] },
  'pages/idols/apply_pk': { title: 'Battle模式', needs: 'F004', shape: LAUNCH },
  'pages/idols/apply_auction': {
    title: '竞拍模式',
    needs: 'F004',
    shape: LAUNCH,
  },
  'pages/idols/waiting': { title: '经费详情', needs: 'station', shape: ['steps', 'cards', 'form'] },
  'pages/idols/apply_task': { title: '打投模式', needs: 'F004', shape: LAUNCH },
  'pages/idols/waiting_sales': { title: '数据统计', needs: 'station', shape: 'form' },
  'pages/idols/explain': { title: '发起经费筹集说明', shape: ['cover', 'form'] },
  'pages/idols/paycertify': { title: '链接凭证', shape: ['wide', 'form'] },
  'pages/idols/refund': { title: '订单操作', needs: 'F005', shape: ['search', 'cards'] },
  'pages/paysuccess': { title: '支付成功', needs: 'user', shape: 'form' },
  'pages/idols/withdraw': { title: '申请提现', needs: 'F003', shape: 'form' },
  'pages/idols/detail': { title: '经费详情', refresh: true, shape: ['bar', 'cover', 'text'] },
  'pages/idols/detail_pk': { title: 'PK比拼情况', shape: ['wide', 'form'] },
  'pages/idols/detail_task': { title: '领取任务', needs: 'user', shape: 'form' },
  'pages/idols/join': { title: '支持者名单', shape: 'rows' },
  'pages/idols/join_sign': { title: '打卡名单', shape: 'people' },
  'pages/market/index': { bar: false, scroll: false, shape: ['banner', 'pairs'] },
  'pages/market/list': { title: '二手市场', scroll: false, shape: ['search', 'tabs', 'pairs'] },
  'pages/market/detail': { title: '宝贝详细', shape: OFFER },
  'pages/market/order': {
    title: '订单详情',
    button: 'help',
    needs: 'user',
    shape: ORDER,
  },
  'pages/market/order2': {
    title: '订单详情',
    button: 'help',
    needs: 'user',
    shape: ORDER,
  },
  'pages/market/refund': { title: '退款进度', needs: 'user', shape: 'text' },
  'pages/market/apply': { title: '发布宝贝', needs: 'user', shape: ['wide', 'form'] },
  'pages/market/customize': { title: '官方周边定制', shape: ['search', 'tabs', 'cards'] },
  'pages/market/custom': { title: '周边详细', shape: OFFER },
  'pages/market/cart': { title: '周边购物车', shape: ['tabs', 'cards'] },
  'pages/market/transfer': { title: '周边购物车', needs: 'user', shape: ORDER },
  'pages/signin/login': { title: '会员登陆', bar: false, shape: [] },
  'pages/signin/wxlogin': { title: '微信登入', shape: [] },
  'pages/signin/findpwd': { title: '找回密码', shape: 'form' },
  'pages/star/index': { bar: false, scroll: false, shape: ['tabs', 'waterfall'] },
  'pages/star/detail': { title: '素材列表', bar: false, scroll: false, shape: 'viewer' },
  'pages/star/list': { title: '社区搜索', shape: ['search', 'waterfall'] },
  'pages/star/detail-comment': { title: '评论详情', shape: 'people' },
  'pages/star/writer_apply': { title: '原创认证', needs: 'user', shape: 'form' },
  'pages/star/writer_explain': { title: '原创认证', shape: [] },
  'pages/star/join': { title: '选择明星', needs: 'user', shape: ['banner', 'search', 'faces'] },
  'pages/star/starList': { title: '选择明星', shape: ['search', 'faces'] },
  'pages/star/addStar': { title: '添加明星', needs: 'user', shape: ['wide', 'form'] },
  'pages/index/starVideo/starFans': { title: '电台视频', shape: 'wide' },
  'pages/star/starshow/index': { title: '选秀观探台', shape: ['head', 'text'] },
  'pages/star/starshow/detail': { title: 'Kiv数据', shape: ['head', 'cards', 'wide'] },
  'pages/star/starshow/datas-gscore': {
    title: '购买力',
    bar: false,
    shape: ['head', 'tabs', 'wide'],
  },
  'pages/star/starshow/datas-hscore': {
    title: '活跃度',
    bar: false,
    shape: ['head', 'tabs', 'wide'],
  },
  'pages/star/starshow/datas-fscore': {
    title: '关注度',
    bar: false,
    shape: ['head', 'tabs', 'wide'],
  },
  'pages/star/starshow/stats': { title: '综合排名', scroll: false, shape: 'people' },
  'pages/star/starshow/rank': { title: '综合排名', shape: 'people' },
  'pages/star/audit/my': { title: '我的审核建议', needs: 'user' },
  'pages/star/audit/detail': { title: '编辑审核', scroll: false, needs: 'user', shape: [] },
  'pages/star/audit/index': { title: '巡查组', shape: ['head', 'people'] },
  'pages/star/upimage': { title: '发帖', needs: 'user', scroll: false, shape: [] },
  'pages/star/selectTag': { title: '图片标签', needs: 'user', shape: 'search' },
  'pages/star/fans/rank': { title: '粉丝排行榜', scroll: false, shape: ['tabs', 'people'] },
  'pages/star/fans/home': { title: '粉丝主页', shape: ['head', 'text', 'waterfall'] },
  'pages/star/fans/task': { title: '每日任务', bar: false, shape: ['banner', 'text', 'people'] },
  'pages/star/fans/score': { title: '真爱值详情', bar: false, shape: ['wide', 'form'] },
  'pages/star/anony/add': { title: 'zu发帖', bar: false, needs: 'user', shape: 'text' },
  'pages/star/anony/anonymous': { title: '自定义', needs: 'user', shape: 'people' },
  'pages/star/anony/index': { bar: false, scroll: false, shape: 'wide' },
  'pages/star/anony/detail': { title: 'zu详情', bar: false, shape: 'wide' },
  'pages/star/broadcast/index': { title: '小Kiv会客厅', shape: 'wide' },
  'pages/star/broadcast/detail1': { title: '专访详情', button: 'share', shape: 'chat' },
  'pages/star/broadcast/detail2': { title: '专访详情', button: 'share', shape: OFFER },
  'pages/star/album/index': { title: '专辑销量排行榜', shape: ['tabs', 'bar', 'people'] },
  'pages/star/album/detail': { title: '专辑详情', shape: ['cards', 'wide'] },
  'pages/helpcenter/index': {
    title: '帮助中心',
    button: '工单',
    shape: ['search', 'tabs', 'form'],
  },
  'pages/helpcenter/present': { title: '提交工单', needs: 'user', shape: 'form' },
  'pages/helpcenter/detail': { title: '帮助中心', button: 'share', shape: 'text' },
  'pages/helpcenter/state_detail': {
    title: '工单详情',
    scroll: false,
    needs: 'user',
    shape: ['tabs', 'chat'],
  },
  'pages/helpcenter/state': { title: '我的工单', refresh: true, needs: 'user', shape: 'text' },
  'pages/webview/webview': { title: 'ZelvoAPP', shape: [] },
  'pages/chat/index': {
    title: '消息中心',
    scroll: false,
    needs: 'user',
    shape: ['tabs', 'tabs', 'cards'],
  },
  'pages/chat/detail': { title: 'Zelvo-聊一聊', scroll: false, needs: 'user', shape: 'chat' },
  'pages/chat/sitemsg': { title: '站内通知', needs: 'user', shape: 'text' },
  'pages/mall/index': {
    title: '官方商城',
    bar: false,
    scroll: false,
    shape: ['tabs', 'banner', 'pairs'],
  },
  'pages/mall/detail': { title: '官方商城', shape: OFFER },
  'pages/mall/list': { title: '官方商城', scroll: false, shape: ['search', 'tabs', 'waterfall'] },
  'pages/mall/shop': { title: '商家详情', shape: ['head', 'text', 'cards'] },
  'pages/mall/order': {
    title: '订单详情',
    button: 'help',
    needs: 'user',
    shape: ORDER,
  },
  'pages/activity/vow': { title: '许愿池', bar: false, shape: [] },
  'pages/activity/vow_order': {
    title: '订单详情',
    button: 'help',
    needs: 'user',
    shape: ORDER,
  },
  'pages/activity/mzone': { title: '粉丝专属流量卡', scroll: false, shape: [] },
  'pages/activity/alipay_free': { title: '支付宝免单季', scroll: false, shape: [] },
  'pages/activity/petsite': { title: '宠物免费领养', button: 'share', shape: ['banner', 'pairs'] },
  'pages/activity/petfood/index': {
    title: '毛孩子的一餐',
    button: 'share',
    shape: ['head', 'wide', 'people'],
  },
  'pages/activity/petfood/rank': { title: '毛孩子的一餐', shape: 'people' },
  'pages/activity/oldpay/index': {
    title: '旧物义卖',
    button: 'share',
    shape: ['cover', 'pairs'],
  },
  'pages/activity/petdesc': { title: '宠物详情', shape: OFFER },
  'pages/activity/welfare/index': { title: '爱心助农', shape: ['head', 'cards'] },
  'pages/activity/welfare/dotuan': { title: '认购柚子树', needs: 'user', shape: ['wide', 'form'] },
  'pages/activity/welfare/star': { title: '爱心助农', shape: ['wide', 'tabs', 'people'] },
  'pages/activity/welfare/orders': { title: '爱心助农', needs: 'user', shape: ['text', 'cards'] },
  'pages/activity/welfare/detail': {
    title: '爱心助农',
    button: 'share',
    shape: ['wide', 'people'],
  },
  'pages/activity/guess/starList': { title: '选择明星', shape: ['search', 'faces'] },
  'pages/activity/guess/order': { title: '历史猜测', needs: 'user' },
  'pages/activity/guess/detail': { title: '猜测统计', shape: ['tabs', 'cards'] },
  'pages/mine/payment/idols': { title: '支付订单', shape: HEADED_FORM },
  'pages/mine/payment/idols_auction': { title: '支付订单', shape: HEADED_FORM },
  'pages/mine/payment/idols_sign': { title: '支付订单', shape: HEADED_FORM },
  'pages/mine/payment/idols_coopen': { title: '支付订单', shape: HEADED_FORM },
  'pages/other/kivbiPay': { title: 'Kiv币充值', needs: 'user', shape: ['banner', 'columns'] },
}
