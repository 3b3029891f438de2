import {
  NOT_NOTIFIED,
  SHIPPING,
  STORAGE,
  NOTIFIED,
  type StationItem,
} from '@/areas/goodsStation/siteRecord'
import { REFUNDED } from '@/areas/order/orderRecord'
import { dateStr } from '@/libs/core/dates'
import { daysBack } from '../../core/clock'
import { db, idOf } from '../../core/db'
import type { StoredStationOrder } from './orders'

/** Sample warehouse orders of 小满, one in each state. */

const FAN = idOf('小满')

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
  shipno: `${index % 3 ? 'SF' : 'ZT'}90${1000 + index}`,
}))

/** Stores the customer's list of recipients and returns its path. */
function waybill(): string {
  const path = `/upfile/waybill/${crypto.randomUUID()}.csv`
  const lines = parcels.map(({ realname, phone, address }) => `${realname},${phone},${address}`)
  const bytes = new TextEncoder().encode(['\uFEFF收件人,电话,地址', ...lines].join('\n'))
  db.files.set(path, { type: 'application/octet-stream', bytes })
  return path
}

const SHUNFENG = { express: 'shunfeng', expressco: '顺丰速运' }
/** Not in the configuration any more. */
const RETIRED = { express: 'guotong', expressco: '国通快递' }

const item = (id: number, goods: string, remark: string, courier = SHUNFENG): StationItem => ({
  id,
  goods,
  remark,
  logistics: { ...courier, trackno: `SF77${id}` },
})

const order = (
  orderid: number,
  daysAgo: number,
  more: Pick<StoredStationOrder, 'ostype' | 'amount' | 'items'> & Partial<StoredStationOrder>,
): StoredStationOrder => {
  const addtime = daysBack(daysAgo, orderid)
  return {
    orderid,
    ordersn: `${dateStr(addtime, 'Ymdhis')}${orderid}`,
    userid: FAN,
    addtime,
    discount: 0,
    lstatus: 1,
    ostatus: NOT_NOTIFIED,
    remark: '',
    waybill: '',
    parcels: [],
    ...more,
  }
}

export const sampleStationOrders = (): StoredStationOrder[] => [
  order(9104, 2, {
    ostype: SHIPPING,
    amount: 60,
    items: [item(9004, '生日会小卡', '12 包，每包 50 张', RETIRED)],
  }),
  order(9103, 25, {
    ostype: STORAGE,
    amount: 45,
    lstatus: REFUNDED,
    items: [item(9003, '易拉宝 3 个', '一月用')],
  }),
  order(9101, 40, {
    ostype: SHIPPING,
    amount: 225,
    ostatus: NOTIFIED + 1,
    remark: '每个礼包放 1 条手幅和 3 张小卡',
    waybill: waybill(),
    items: [item(9001, '生日手幅', '共 45 条')],
    parcels,
  }),
  order(9102, 60, {
    ostype: STORAGE,
    amount: 30,
    ostatus: NOTIFIED,
    items: [item(9002, '灯牌 12 块', '怕压，请放上层')],
  }),
]
