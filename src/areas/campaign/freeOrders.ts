import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'

/** Somebody who took part in the campaign of a payment provider. */
export interface Participation {
  user: { nick: string; avatar: string }
  /** When they paid, in seconds. */
  paytime: number
}

export interface FreeOrders {
  /** How many have taken part so far, and the latest of them. */
  nsize: number
  list: Participation[]
}

const fail = '网络发送异常,请重试.'

export const loadFreeOrders = async () =>
  (await call<{ datas: FreeOrders }>(APIPATH.alipay_order, {}, { fail }))?.datas
