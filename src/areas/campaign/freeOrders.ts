import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import { withDefaults } from '@/libs/withDefaults'

/** A user who took part in the campaign of a payment provider. */
export interface Participation {
  user: { nick: string; avatar: string }
  /** Time of the payment, in seconds. */
  paytime: number
}

export interface FreeOrders {
  /** Total number of participants. `list` has the latest ones. */
  nsize: number
  list: Participation[]
}

const fail = '网络发送异常,请重试.'

export async function loadFreeOrders(): Promise<FreeOrders | undefined> {
  const reply = await call<{ datas?: Partial<FreeOrders> }>(APIPATH.alipay_order, {}, { fail })
  return reply && withDefaults(reply.datas, { nsize: 0, list: [] })
}
