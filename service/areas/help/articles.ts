import { privacy, terms } from '../../core/agreements'
import type { Section } from '../../core/webPage'
import { CHECK_IN_COINS } from '../daily/dailyTasks'

/** Articles of the help centre, written by staff. The app links to some of them by id. */

export const categories = [
  { id: 1, name: '账号与实名' },
  { id: 2, name: '应援与经费' },
  { id: 3, name: '投诉与赔付' },
  { id: 4, name: '交易与物流' },
  { id: 5, name: 'Kiv币与技能卡' },
  { id: 6, name: '其他问题' },
]

export interface Article {
  id: number
  title: string
  categoryid: number
  /** Content as HTML. */
  data: string
  /** Path of the web page that holds the article, if it is not in `data`. */
  link: string
}

/** Question words are ignored in a search, because they say nothing about its topic. */
const ASKING = /请问|怎么[样办弄]?|怎样|如何|什么|可以|[吗呢啊呀]/g

export const wordsIn = ({ title, data }: Article) => title + data.replace(/<[^>]+>/g, '')

/**
 * Returns how well a text matches a query, from 0 to 1: the share of the query's letter pairs that the text contains.
 * Users rarely type the exact words of an article.
 */
export function relevance(words: string, asked: string): number {
  const said = words.toLowerCase()
  const whole = asked.toLowerCase().replace(/[\s，。？！,.?!]/g, '')
  const typed = whole.replace(ASKING, '') || whole
  if (said.includes(typed)) return 1
  const pairs = [...typed].slice(1).map((letter, index) => typed[index] + letter)
  return pairs.filter((pair) => said.includes(pair)).length / Math.max(pairs.length, 1)
}

const page = (sections: Section[]) =>
  sections.map(([heading, text]) => `<h2>${heading}</h2><p>${text}</p>`).join('')

const article = (id: number, categoryid: number, title: string, ...lines: string[]): Article => ({
  id,
  title,
  categoryid,
  data: lines.map((line) => (line.startsWith('<') ? line : `<p>${line}</p>`)).join(''),
  link: '',
})

const steps = (...lines: string[]) => `<ol>${lines.map((line) => `<li>${line}</li>`).join('')}</ol>`

export const articles: Article[] = [
  article(
    12,
    2,
    '什么是“安心应援”？',
    '付款时勾选“安心应援”，项目未按约定执行时可以申请赔付。',
    steps(
      '保障费按订单金额的一定比例收取，付款时会写明。',
      '下单后120天内，可以在订单页点“安心应援”申请赔付。',
      '请上传能说明情况的图片或视频，客服会逐步核实并告知进度。',
    ),
  ),
  article(
    16,
    2,
    '发起项目时怎么填写商品？',
    '每件商品写清名称、图片、价格和库存；实物商品请选择“实物发货”并填写运费，虚拟商品会在付款后自动发放兑换码。',
    '已经有人购买的商品不能删除，只能修改库存。',
  ),
  { ...article(17, 6, '服务协议'), data: page(terms) },
  { ...article(18, 6, '隐私政策'), data: page(privacy) },
  article(
    21,
    2,
    '资金安全说明',
    '应援款由平台代管，粉丝站提现需要通过审核。开启“安全提现”的粉丝站，每笔提现还要全部监督人同意。',
    '项目未达到约定条件时，支持者可以申请退款。',
  ),
  article(
    22,
    2,
    '付费提现说明',
    '付费提现优先处理，手续费可以用技能卡抵扣；免费提现按申请的先后排队。',
  ),
  article(
    31,
    1,
    '忘记密码怎么办？',
    '在登录页点“忘记密码”，用绑定的手机号接收验证码，或者回答您设置的密保问题，就能重置密码。记得密码时，在“账号与安全”里修改。',
    '<p><a href="/pages/signin/findpwd">找回密码</a></p>',
  ),
  article(
    33,
    1,
    '实名认证协议',
    '实名认证用于确认发起应援和收款的是您本人。我们只用证件信息核验身份，不会展示给其他用户。',
    '请使用本人有效证件。冒用他人证件的账号会被停用。',
  ),
  article(
    34,
    2,
    '经费公开规范',
    '粉丝站应在项目结束后公开收支，附上票据照片，并回答支持者的提问。',
    '<table><tr><th>内容</th><th>时限</th></tr><tr><td>公布总收入</td><td>结束后3天</td></tr><tr><td>上传票据</td><td>执行后7天</td></tr></table>',
  ),
  article(
    35,
    2,
    'Battle模式怎么玩？',
    '同一位明星的粉丝站可以用同一个组队号参加Battle。比的是活动期间的应援金额，由创建队伍的粉丝站设定结束时间。',
  ),
  article(
    36,
    2,
    '安全提现监督协议',
    '监督人需要完成人脸核验，并对每一笔提现表示同意或拒绝。任何一位监督人拒绝，款项都会退回项目。',
  ),
  article(
    37,
    2,
    '粉丝站的真爱值是怎么算的？',
    '粉丝站的真爱值由运营、信用、财务三部分组成。按时公开账目、按约定执行项目会加分，被投诉属实会扣分。',
  ),
  article(
    56,
    2,
    '粉丝站怎么更换站长？',
    '站长可以自己把管理权交给新任站长；联系不上前任站长时，也可以提交资料申请变更。',
    '<p><a href="/pages/idols/station/changeUser">查看换届步骤</a></p>',
  ),
  article(
    38,
    2,
    '项目发起者协议',
    '发起项目即表示您代表自己的粉丝站，对项目的内容、执行和每一笔支出负责。',
    steps(
      '请如实填写项目的用途、商品和时间。已经有人购买的商品，名称、图片和价格不能再改。',
      '项目结束后请按约定发货或执行，并公开收支。',
      '所筹款项只能用于项目本身，提现时请写明用途。',
      '无法执行的项目应向支持者退款；失联或拒不执行的，由平台垫付后向您追偿。',
    ),
  ),
  article(
    39,
    2,
    '项目支持者协议',
    '付款即表示您已了解项目的内容，并自愿支持发起项目的粉丝站。',
    steps(
      '项目由粉丝站发起和执行，平台代管款项，不参与项目。',
      '不含实物或虚拟商品的支持视为无偿赠与。',
      '粉丝站提现前可以在订单页申请退款，由粉丝站处理；开屏应援不支持退款。',
      '付款时加入“安心应援”的订单，可以在下单后120天内申请赔付。',
    ),
  ),
  article(
    41,
    6,
    '怎么找到明星的微博主页？',
    '在微博搜索明星的名字，进入带“V”的主页，复制地址栏中的链接粘贴到资料里。',
  ),
  article(42, 6, '怎么找到明星超话？', '在微博搜索“明星名字+超话”，进入超话后复制页面链接。'),
  article(
    43,
    6,
    '连续签到有什么用？',
    `每天为喜欢的明星签到会积累亲密值。每次签到得到${CHECK_IN_COINS}点Kiv币，连续多少天都一样。`,
  ),
  article(
    44,
    6,
    '真爱值是怎么算的？',
    '真爱值由公益、追星、诚信三部分组成，每天更新一次。参与公益、坚持签到、按约定完成交易都会加分。',
  ),
  article(
    45,
    6,
    '竞猜玩法说明',
    '在截止前选择您看好的选手并投入Kiv币，猜中的人按投入比例分享奖池。',
  ),
  article(
    46,
    6,
    '竞猜结果什么时候公布？',
    '节目官方公布名次后24小时内结算，Kiv币会自动进入您的账户。',
  ),
  article(
    51,
    4,
    '官方商城的售后',
    '商品签收后7天内可以在订单页申请退款。定制类商品没有质量问题时不支持退换。',
  ),
  article(
    52,
    4,
    '集市发货须知',
    '请在买家付款后3天内发货，并在“我的宝贝”里填写快递公司和单号。买家确认收货，或发货15天后，货款进入您的钱包。',
  ),
  article(
    53,
    4,
    '二手交易可以退款吗？',
    '确认收货前可以申请退款。卖家应在48小时内答复，超时视为同意。卖家拒绝后，您可以申请客服裁决。',
  ),
  article(
    57,
    4,
    '二手交易规范',
    '只能出售自己的物品。请如实写明新旧程度，并上传实物照片。',
    '请在平台内沟通和付款：货款由平台代管，买家确认收货后才进入卖家的钱包。',
  ),
  article(
    58,
    4,
    '公益售卖的货款去哪里？',
    '带公益标志的宝贝是卖家的义卖。扣除邮费后的货款以明星的名义捐给公益项目，不进入卖家的钱包。',
  ),
  article(
    61,
    5,
    '怎么获得Kiv币？',
    '完成每日任务、签到和粉丝站发布的应援任务都能得到Kiv币，也可以直接购买。',
  ),
  article(62, 5, 'Kiv币充值说明', '充值即时到账。Kiv币不能兑换为现金，充值后不支持退款。'),
  article(
    64,
    5,
    'Kiv币怎么用？',
    '在Kiv币广场可以兑换技能卡和好物，也可以摇一摇、翻牌和竞拍。技能卡放在“我的卡片”里，付款时选择就能抵扣。',
  ),
  article(63, 5, '真爱值有什么用？', '真爱值记录您为明星做过的事，决定您在粉丝榜上的位置。'),
  article(
    71,
    6,
    '公益项目由谁执行？',
    '每个公益项目由登记的公益机构执行，平台不收取费用。捐赠凭证会在核实后发放。',
  ),
  article(72, 6, '明星公益榜怎么排？', '按粉丝以明星名义捐赠并核实的金额排名，每小时更新一次。'),
  article(
    73,
    6,
    '领养宠物的条件',
    '申请人应年满18周岁，有固定住所，并同意机构回访。机构会在7天内联系您。',
  ),
  article(
    54,
    3,
    '怎么投诉一个应援项目？',
    '打开对应的订单，点“发起投诉”，写明情况并附上图片或视频。客服会在工单里回复您。',
  ),
  { ...article(55, 6, '用户服务协议（网页版）'), link: '/m/protocal.html' },
]
