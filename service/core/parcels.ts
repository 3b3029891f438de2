import { Hono } from 'hono'
import type { Parcel } from '@/components/parcels/parcel'
import { dateStr, HOUR } from '@/libs/core/dates'
import { refuse } from './area'
import { seconds } from './clock'
import { records } from './db'
import { webPage, type Section } from './webPage'

/** Parcels and their tracking. */

/** Codes of the couriers by name. */
export const COURIERS: Record<string, string> = {
  顺丰速运: 'shunfeng',
  中通快递: 'zhongtong',
  圆通速递: 'yuantong',
  韵达快递: 'yunda',
  京东物流: 'jd',
  EMS: 'ems',
}

/** Tracking events, with the hours since the parcel was sent. */
const LEGS = [
  [0, '快件已揽收'],
  [5, '快件已离开始发地转运中心'],
  [22, '快件已到达目的地转运中心'],
  [30, '派件员正在派送，请保持电话畅通'],
] as const
const ARRIVAL = 34

const parcels = records(() => ({
  /** Courier, time of sending and time of arrival, by tracking number. */
  sent: new Map<string, { express: string; stime: number; arrival: number }>(),
}))

/** Hands a parcel to a courier and returns the courier's name. */
export function sendParcel(code: string, trackno: string, stime = seconds()): string {
  const [express] = Object.entries(COURIERS).find(([, known]) => known === code) ?? []
  if (!express) refuse('请选择快递公司')
  if (!trackno) refuse('请输入快递单号')
  if (!/^[0-9a-z]{3,}$/i.test(trackno)) refuse('运单号只能是数字+英文')
  parcels.sent.set(trackno, { express, stime, arrival: stime + ARRIVAL * HOUR })
  return express
}

/** Marks a parcel as delivered, even if it was due later. */
export function receiveParcel(trackno: string) {
  const sent = parcels.sent.get(trackno)
  if (sent) sent.arrival = Math.min(sent.arrival, seconds())
}

/** Returns a parcel with its tracking events, the newest first. */
export function parcelOf(trackno: string): Parcel | undefined {
  const sent = parcels.sent.get(trackno)
  if (!sent) return undefined
  const { stime, arrival } = sent
  const way = LEGS.map(([hours, context]) => ({ context, at: stime + hours * HOUR }))
  const data = [
    ...way.filter(({ at }) => at <= arrival),
    { context: '快件已送达，感谢使用', at: arrival },
  ]
    .filter(({ at }) => at <= seconds())
    .map(({ context, at }) => ({ context, time: dateStr(at, 'Y-m-d h:i') }))
    .reverse()
  return { express: sent.express, trackno, link: '', datas: { status: 200, data } }
}

/** The public tracking page. */
export const tracking = new Hono().get('/m/parcel.html', (context) => {
  const parcel = parcelOf(context.req.query('nu') ?? '')
  const found = parcel ? `${parcel.express} ${parcel.trackno}` : '没有查到这个运单'
  const way = parcel?.datas?.data.map(({ context: event, time }): Section => [event, time]) ?? []
  return context.html(webPage('快递查询', found, way))
})
