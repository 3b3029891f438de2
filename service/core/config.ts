import type { ServiceContact } from '@/state/configSrv'
import { area, entryOf, number } from './area'
import { art, poster } from './db'
import { COURIERS } from './parcels'

const PROVINCES =
  '北京 上海 天津 重庆 河北 山西 辽宁 吉林 黑龙江 江苏 浙江 安徽 福建 江西 山东 河南 湖北 湖南 广东 海南 四川 贵州 云南 陕西 甘肃 青海 台湾 内蒙古 广西 西藏 宁夏 新疆 香港 澳门'.split(
    ' ',
  )

/** Returns the link of an article in the help centre. */
const help = (id: number) => `/pages/helpcenter/detail?id=${id}`

export const config = {
  express: COURIERS,
  refunds: [
    { key: '1', val: '不想要了' },
    { key: '2', val: '商品与描述不符' },
    { key: '3', val: '超过约定时间未发货' },
    { key: '4', val: '其他原因' },
  ],
  ratio: {
    // Withdrawals from a project. The key identifies the plan: 4 is free, 9 is for large amounts.
    isopen: 1,
    fees: {
      1: { name: '次日到账', ratio: 0.006 },
      2: { name: '当日到账', ratio: 0.01 },
      4: { name: '排队提现', ratio: 0 },
      9: { name: '超大金额提现', ratio: 0.008, amount: { min: 100000, max: 500000 } },
    },
    // The first entry applies without safe withdrawal, the second with it.
    deposit_limit: [
      { free: 5000, paied: 50000, month: 200000 },
      { free: 10000, paied: 100000, month: 0 },
    ],
    free_amount: 10000,
    free_minsize: 12,
    tips: {
      msg: '付费提现优先处理，手续费可用技能卡抵扣',
      link: help(22),
      isopen: 1,
    },
    security: { joins: 18326 },
    // Withdrawals from a user's own wallet.
    wallet_ratio: 0.006,
    common_award: 5,
  },
  address: {
    citys: Object.fromEntries(PROVINCES.map((name, index) => [`${index + 1}`, name])),
    remotecitys: ['新疆', '西藏', '内蒙古'].map((name) => `${PROVINCES.indexOf(name) + 1}`),
    notice: '新疆、西藏、内蒙古等地区需补运费差价',
  },
  hclinks: {
    // Fundraising.
    safe: help(21),
    idolssecurely: help(12),
    zcpro: help(38),
    jzproc: help(39),
    pklink: help(35),
    // Fan stations.
    stationsafety: help(36),
    scorestation: help(37),
    // Stars and their fans.
    starweibo: help(41),
    starsuperlink: help(42),
    starsign: help(43),
    scoreuser: help(44),
    guess1: help(45),
    guess2: help(46),
    // Trade.
    mall: help(57),
    marksend: help(58),
    // Coins.
    minekivbi: '/pages/index/plaza/index',
    kivbigain: help(61),
    kivbipay: help(64),
    zhenaizhi: help(63),
    // Charity and campaigns.
    benefitindex: help(71),
    benefitliststar: help(72),
    gypetsrules: help(73),
  },
  stars: {
    occupation: ['歌手', '演员', '偶像', '主持人', '运动员', '声优'],
    // The number in a star's profile is the index of these two lists; 0 means none.
    constellation: [
      '',
      ...'摩羯 水瓶 双鱼 白羊 金牛 双子 巨蟹 狮子 处女 天秤 天蝎 射手'.split(' '),
    ],
    ostype: ['', '内地', '港台', '韩国', '日本', '欧美', '其他'],
  },
  // The index is the number of the category; 0 means none.
  skill: { tags: ['', '修图', '剪辑', '海报设计', '文案', '', '手账'] },
  market: {
    tags: { 1: '专辑', 2: '小卡', 3: '灯牌', 4: '手幅', 5: '海报' },
    // The index is the number of the category; 0 means all.
    category: ['全部', '专辑', '小卡', '灯牌', '手幅', '玩偶', '服饰', '杂志', '其他'],
    adsimg: poster('shopping-bags', '1050x240', '闲置周边不吃灰', '平台担保，放心转手'),
    // Days after which goods count as received.
    expdays: 15,
    discount: [],
  },
  // Tags of the offers in the coin plaza.
  sqtags: { 1: '技能卡', 2: '周边好物', 3: '偶像福利' } as Record<string, string>,
  // Names and maximum values of the three parts of a score. Index 0 is unused.
  level: {
    user: ['', '公益', '追星', '诚信'],
    umax: [0, 300, 400, 300],
    site: ['', '运营', '信用', '财务'],
    smax: [0, 300, 400, 300],
  },
  // Rules of the star councils.
  sexplain: {
    item: [
      {
        title: '谁可以成为理事',
        text: '已认证粉丝站的站长都可以申请，需要提交能说明影响力的活动链接，由平台审核。',
      },
      {
        title: '理事看得到什么',
        text: '理事可以查看该明星所有粉丝站的资金情况，以及近3个月的粉丝投诉。',
      },
      {
        title: '理事可以做什么',
        text: '理事可以答复投诉，也可以申请查询财务明细、禁止提现、关闭经费链接或获取实名材料。每项申请都由平台审核。',
      },
      {
        title: '理事要遵守什么',
        text: '理事不得泄露粉丝和粉丝站的资料，不得借监督打压其他粉丝站。违反规则的粉丝站会被取消理事资格。',
      },
    ],
  },
  answer: {
    questions: [
      '您小学最好的朋友叫什么？',
      '您的第一只宠物叫什么？',
      '您出生在哪个城市？',
      '您第一次看的演唱会是谁的？',
      '您母亲的生日是哪一天？',
      '您高中班主任的名字是？',
    ],
  },
  isdjexam: 1,
  ioscheck: 0,
  indexdatas: { items: 1 },
}

/** Whether postage to this province costs more. */
export const isRemote = (citykey: string | number = '') =>
  config.address.remotecitys.includes(String(citykey))

export const provinceName = (citykey = '') => entryOf(config.address.citys, citykey) ?? ''

/**
 * Contacts of customer service by topic: 1 custom merchandise, 2 support resources, 3 goods station, 4 cooperation, 5
 * publications for fans, 6 Weibo posts for newcomers.
 */
export const CONTACTS: Record<number, ServiceContact[]> = {
  1: [{ name: '小K', wx: 'wx:zelvo-kf01' }],
  2: [{ name: '小V', wx: 'qq:285 000 0002' }],
  3: [
    { name: '小K', wx: 'wx:zelvo-kf03' },
    { name: '小仓', wx: 'wx:zelvo-kf09', img: art('package') },
  ],
  4: [{ name: '小禾', wx: 'wx:zelvo-bd01', img: art('handshake') }],
  5: [{ name: '小K', wx: 'wx:zelvo-kf01' }],
  6: [{ name: '小早', wx: 'wx:zelvo-wb01', img: art('sunrise') }],
}

area({
  '/config': ({ origin }) => ({
    ...config,
    hclinks: { ...config.hclinks, mzone: `${origin}/m/plan.html` },
  }),

  '/config/airline': ({ body }) => ({ list: CONTACTS[number(body.ostype)] ?? [] }),
})
