import type { ServiceContact } from '@/state/configSrv'
import { area, number } from './area'
import { art } from './db'
import { COURIERS } from './parcels'

const PROVINCES =
  '北京 上海 天津 重庆 河北 山西 辽宁 吉林 黑龙江 江苏 浙江 安徽 福建 江西 山东 河南 湖北 湖南 广东 海南 四川 贵州 云南 陕西 甘肃 青海 台湾 内蒙古 广西 西藏 宁夏 新疆 香港 澳门'.split(
    ' ',
  )

const config = {
  express: COURIERS,
  refunds: [
    { key: '1', val: '不想要了' },
    { key: '2', val: '商品与描述不符' },
    { key: '3', val: '超过约定时间未发货' },
    { key: '4', val: '其他原因' },
  ],
  ratio: { withdraw: 0.006, min: 1, max: 50000, security: { joins: 18326 } },
  address: {
    citys: Object.fromEntries(PROVINCES.map((name, index) => [`${index + 1}`, name])),
    remote: ['27', '30', '32'],
    notice: '新疆、西藏、内蒙古等地区需补运费差价',
  },
  hclinks: {
    safe: '/pages/helpcenter/detail?id=12',
    idolssecurely: '/pages/helpcenter/detail?id=21',
    zcpro: '/pages/helpcenter/detail?id=33',
  },
  stars: { occupation: ['歌手', '演员', '偶像', '主持人', '运动员', '声优'] },
  skill: { tags: ['修图', '剪辑', '海报设计', '文案', '手账'] },
  market: { tags: ['专辑', '小卡', '灯牌', '手幅', '海报'], category: [], discount: [] },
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
  isdjexam: 0,
  ioscheck: 0,
  indexdatas: { items: 1 },
}

/** Permissions that a fan station grants its members. */
const access = {
  F001: '查看经费项目',
  F002: '查看财务',
  F003: '经费提现与支付',
  F004: '发起项目',
  F005: '项目退款',
  F006: '下载订单',
  F007: '收款账号',
  O001: '实名认证',
  O003: '应援站资料',
  P000: '账单状态',
  P001: '编辑账单',
  P002: '查看账单项目',
  P003: '查看监督人',
  S001: '安全提现',
  S002: '安全提现开关',
  S003: '设置监督人',
}

/**
 * Customer service by kind: custom merchandise, support resources, the goods station, working together,
 * things that fans want published.
 */
export const CONTACTS: Record<number, ServiceContact[]> = {
  1: [{ name: '小K', wx: 'wx:zelvo-kf01' }],
  2: [{ name: '小V', wx: 'qq:2850000002' }],
  3: [
    { name: '小K', wx: 'wx:zelvo-kf03' },
    { name: '小仓', wx: 'wx:zelvo-kf09', img: art('package') },
  ],
  4: [{ name: '小禾', wx: 'wx:zelvo-bd01', img: art('handshake') }],
  5: [{ name: '小K', wx: 'wx:zelvo-kf01' }],
}

area({
  '/config': () => config,

  '/config/site': () => ({ access: { roler: ['站长', '管理员', '财务'], access } }),

  '/config/airline': ({ body }) => ({ list: CONTACTS[number(body.ostype)] ?? [] }),
})
