import { SHIPPING, STORAGE, TOLD } from '@/areas/goodsStation/siteRecord'
import { seconds } from '../../core/clock'
import type { StoredStationOrder } from './orders'

/** Orders of 小满 at the warehouse: one that was shipped to many people, and one that is stored. */

const FAN = 10086201
const DAY = 86400

const names = '晓雨 一诺 梓涵 思源 若溪 沐辰 佳宁 子墨 雨桐'.split(' ')
const cities = [
  '上海市浦东新区',
  '浙江省杭州市余杭区',
  '四川省成都市锦江区',
  '广东省广州市天河区',
  '北京市东城区',
]

const parcels = Array.from({ length: 45 }, (_, index) => ({
  realname: `${'陈李王张刘'[index % 5]}${names[index % names.length]}`,
  phone: `139${String(10000000 + index * 7919).slice(-8)}`,
  shipname: index % 3 ? '顺丰速运' : '中通快递',
  address: `${cities[index % cities.length]} 星河路 ${index + 1} 号`,
  shipno: `SF90${1000 + index}`,
}))

const inbound = { express: 'shunfeng', expressco: '顺丰速运', trackno: 'SF7712003' }

export const sampleStationOrders = (): StoredStationOrder[] => [
  {
    orderid: 9101,
    ordersn: '202611020930009101',
    userid: FAN,
    ostype: SHIPPING,
    amount: 225,
    discount: 0,
    addtime: seconds() - 40 * DAY,
    lstatus: 1,
    ostatus: TOLD + 1,
    remark: '每个礼包放 1 条手幅和 3 张小卡',
    waybill: '',
    items: [{ id: 9001, goods: '生日手幅', remark: '共 45 条', logistics: inbound }],
    parcels,
  },
  {
    orderid: 9102,
    ordersn: '202610151410009102',
    userid: FAN,
    ostype: STORAGE,
    amount: 30,
    discount: 0,
    addtime: seconds() - 60 * DAY,
    lstatus: 1,
    ostatus: TOLD,
    remark: '',
    waybill: '',
    items: [{ id: 9002, goods: '灯牌 12 块', remark: '怕压，请放上层', logistics: inbound }],
    parcels: [],
  },
]
